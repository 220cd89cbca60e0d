import { searchable } from '../../core/texts/searchable';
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

/** In these scripts names have no blanks between their parts, and the family's comes first. */
const WRITTEN_TOGETHER = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u;

const getFullName = ({ familyName = '', middleName = '', givenName = '' }: PhoneContact) => {
  const name = familyName + middleName + givenName;
  return WRITTEN_TOGETHER.test(name)
    ? name
    : [givenName, middleName, familyName].filter(Boolean).join(' ');
};

/** Chinese has too many signs for a section each, and Georgian capitals are in few fonts. */
function letterOf(sortName: string) {
  const [first = ''] = sortName;
  if (!/[^\P{L}\p{Script=Han}]/u.test(first)) return OTHERS;
  return /\p{Script=Georgian}/u.test(first) ? first : first.toUpperCase();
}

/** People by the first letter of their name, and those without one at the end. */
export function convertContacts(contacts: PhoneContact[]): ContactSection[] {
  const sorted = contacts
    .map((contact) => ({ contact, title: getFullName(contact) }))
    .map((entry) => ({ ...entry, sortName: searchable(entry.title.trim()) }))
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
