import type { PhoneContact } from '../../platform/PhoneContact';

export interface ContactItem {
  key: string;
  title: string;
  /** The first number, or empty. */
  phone: string;
  parentKey: string;
  selected: boolean;
}

export interface ContactSection {
  key: string;
  data: ContactItem[];
}

const OTHERS = '#';

const getFullName = ({ familyName = '', middleName = '', givenName = '' }: PhoneContact) => {
  const parts = [familyName, middleName, givenName].filter(Boolean);
  // Chinese names have no blanks between their parts, and the family's comes first.
  if (/^[\x20-\u024f]*$/.test(parts.join(''))) {
    return [givenName, middleName, familyName].filter(Boolean).join(' ');
  }
  return parts.join('');
};

const letterOf = (name: string) => (/^[A-Z]/.test(name) ? name[0] : OTHERS);

/** People by the first letter of their name, and those without one at the end. */
export function convertContacts(contacts: PhoneContact[]): ContactSection[] {
  const sorted = contacts
    .map((contact) => ({ contact, title: getFullName(contact) }))
    .map((entry) => ({ ...entry, sortName: entry.title.toUpperCase() }))
    .sort((a, b) => Number(a.sortName > b.sortName) - Number(a.sortName < b.sortName));
  const sections = new Map<string, ContactItem[]>();
  for (const [index, { contact, title, sortName }] of sorted.entries()) {
    const letter = letterOf(sortName);
    const phone = (contact.phones[0] ?? '').replace(/\s/g, '');
    const item = { key: [title, phone, index].join(), title, phone, selected: false };
    sections.set(letter, [...(sections.get(letter) ?? []), { ...item, parentKey: letter }]);
  }
  const others = sections.get(OTHERS);
  sections.delete(OTHERS);
  return [...sections, ...(others ? [[OTHERS, others] as const] : [])].map(([key, data]) => ({
    key,
    data: [...data],
  }));
}
