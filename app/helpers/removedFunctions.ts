/**
 * Runs in the wallet page and its frames before their own scripts, and takes functions from them that the application doesn't use.
 *
 * With `execCommand`, a page that was clicked could exchange what the user copies in another program. With the others it could read
 * a file, or everything in a folder, whose path the user pastes or drops into a field.
 *
 * Without connections to other browsers (WebRTC), it can't tell a name server what it knows: those are asked past every filter.
 *
 * After a reload, it runs twice in the page.
 */
export const REMOVE_FUNCTIONS = `
  delete Document.prototype.execCommand;
  for (const name of ["getAsFile", "getAsFileSystemHandle", "webkitGetAsEntry"]) delete DataTransferItem.prototype[name];
  delete DataTransfer.prototype.files;
  for (const name of ["files", "webkitEntries"]) delete HTMLInputElement.prototype[name];
  for (const type of [FormDataEvent, NavigateEvent, Request, Response]) delete type.prototype.formData;
  delete globalThis.FormData?.prototype.constructor;
  delete globalThis.FormData;
  for (const name of ["RTCPeerConnection", "webkitRTCPeerConnection"]) delete globalThis[name]`;
