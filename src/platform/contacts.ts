import { Contact, ContactField, requestPermissionsAsync } from 'expo-contacts';
import type { Contacts } from './PhoneContact';

const FIELDS = [
  ContactField.FAMILY_NAME,
  ContactField.MIDDLE_NAME,
  ContactField.GIVEN_NAME,
  ContactField.PHONES,
] as const;

/** The people whom the user has on the phone. */
export const contacts: Contacts = {
  isAvailable: true,

  async askPermission() {
    return (await requestPermissionsAsync()).granted;
  },

  async load() {
    const found = await Contact.getAllDetails(FIELDS);
    return found.map(({ familyName, middleName, givenName, phones }) => ({
      familyName: familyName ?? undefined,
      middleName: middleName ?? undefined,
      givenName: givenName ?? undefined,
      phones: (phones ?? []).flatMap(({ number }) => number ?? []),
    }));
  },
};
