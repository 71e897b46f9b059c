/** With these functions, a page could read a file, or everything in a folder, whose path the user pastes or drops into a field. */
export const REMOVE_PASTED_FILES = `
  for (const name of ["getAsFile", "getAsFileSystemHandle", "webkitGetAsEntry"]) delete DataTransferItem.prototype[name];
  delete DataTransfer.prototype.files;
  delete HTMLInputElement.prototype.webkitEntries;`;

/**
 * Chromium opens a file that was dropped into a field only when the page reads it. By then, another user could have exchanged one in
 * his folder. The page could replace the functions that are used here.
 */
export const REFUSE_DROPS = `{
  const { apply } = Reflect;
  const { preventDefault } = Event.prototype;
  for (const type of ["dragenter", "dragover", "drop"])
    addEventListener(type, (event) => apply(preventDefault, event, []), { capture: true, passive: false });
}`;

/**
 * Runs in the wallet page and its frames before their own scripts, and takes functions from them that the application doesn't use.
 *
 * With `execCommand`, a page that was clicked could exchange what the user copies in another program.
 *
 * Without connections to other browsers (WebRTC), it can't tell a name server what it knows: those are asked past every filter.
 *
 * After a reload, it runs twice in the page.
 */
export const REMOVE_FUNCTIONS = `${REMOVE_PASTED_FILES}
  delete Document.prototype.execCommand;
  delete HTMLInputElement.prototype.files;
  for (const type of [FormDataEvent, NavigateEvent, Request, Response]) delete type.prototype.formData;
  delete globalThis.FormData?.prototype.constructor;
  delete globalThis.FormData;
  for (const name of ["RTCPeerConnection", "webkitRTCPeerConnection"]) delete globalThis[name]`;
