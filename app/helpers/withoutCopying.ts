/**
 * Runs in the wallet page and its frames before their own scripts. With this function, a page that was clicked could exchange what
 * the user copies in another program.
 */
export const WITHOUT_COPYING = "delete Document.prototype.execCommand";
