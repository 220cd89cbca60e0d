const FIRST_GROUP = 3;
const SECOND_GROUP_END = 7;
const LONGEST = 13;

/** "138 0000 0001", also while it is typed. Other countries have groups of their own. */
export function formatPhoneNumber(account: string) {
  const digits = account.replace(/\s/g, '');
  if (!digits.startsWith('1') || account.length > LONGEST || digits.length <= FIRST_GROUP)
    return account;
  const groups = [
    digits.slice(0, FIRST_GROUP),
    digits.slice(FIRST_GROUP, SECOND_GROUP_END),
    digits.slice(SECOND_GROUP_END),
  ];
  return groups.filter(Boolean).join(' ');
}
