/**
 * Phone contacts and their loader; name parts may be missing, `phones` never.
 */
export interface PhoneContact {
  familyName?: string;
  middleName?: string;
  givenName?: string;
  phones: string[];
}

export interface Contacts {
  isAvailable: boolean;
  askPermission(): Promise<boolean>;
  load(): Promise<PhoneContact[]>;
}
