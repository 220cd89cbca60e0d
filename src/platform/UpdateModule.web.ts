/** The server always gives the newest page. */
export const UpdateModule = {
  async showUpdateDlg(_newer: object) {
    globalThis.location.reload();
  },
};
