import type { Contacts } from './PhoneContact';

/** Browsers give no address book. */
export const contacts: Contacts = {
  isAvailable: false,
  askPermission: async () => false,
  load: async () => [],
};
