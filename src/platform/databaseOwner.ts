/** A browser gives the database files to one tab at a time; a device has only one application. */
export const databaseOwner = {
  /** False while another tab has them. */
  tryToOwn: async () => true,

  /** Asks the other tab for the files and waits until it has let them go. */
  async takeOver() {},

  /** Lets the files go to the tab that asks for them. */
  release() {},

  /** Called when another tab asks. */
  onWanted(_listener: () => void) {},
};
