import type { contacts as phoneContacts } from './contacts';

/** Browsers give no address book. */
export const contacts: typeof phoneContacts = {
  isAvailable: false,
  askPermission: async () => false,
  load: async () => [],
};
