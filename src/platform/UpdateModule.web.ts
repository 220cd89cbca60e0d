/** The server always gives the newest page. */
export const UpdateModule = {
  accepts: (_url: string) => true,

  async showUpdateDlg(_newer: object) {
    globalThis.location.reload();
  },
};
