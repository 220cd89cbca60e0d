import { Contact, ContactField, requestPermissionsAsync } from 'expo-contacts';

export interface PhoneContact {
  familyName?: string;
  middleName?: string;
  givenName?: string;
  phones: string[];
}

const FIELDS = [
  ContactField.FAMILY_NAME,
  ContactField.MIDDLE_NAME,
  ContactField.GIVEN_NAME,
  ContactField.PHONES,
] as const;

/** The people whom the user has on the phone. */
export const contacts = {
  isAvailable: true,

  async askPermission(): Promise<boolean> {
    return (await requestPermissionsAsync()).granted;
  },

  async load(): Promise<PhoneContact[]> {
    const found = await Contact.getAllDetails(FIELDS);
    return found.map(({ familyName, middleName, givenName, phones }) => ({
      familyName: familyName ?? undefined,
      middleName: middleName ?? undefined,
      givenName: givenName ?? undefined,
      phones: (phones ?? []).flatMap(({ number }) => number ?? []),
    }));
  },
};
