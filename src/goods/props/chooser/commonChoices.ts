/*
 * Keeps the codes a user chose last for one property in AppStorage, and turns them back into
 * entries of the current list.
 */
import { AppStorage } from '../../../core/AppStorage';

const MOST_KEPT = 8;

interface Owner {
  accountId?: number | string;
  propKey: string;
}

interface Entry {
  codeValue: number | string;
}

const keyOf = ({ accountId, propKey }: Owner) => `commonProperty-${accountId}-${propKey}`;

const storedCodes = (owner: Owner) =>
  AppStorage.load<string[]>({ key: keyOf(owner) }).catch(() => []);

/** What the user chose last, the newest first; stopped entries aren't among the listed ones. */
export async function loadCommonPropertyChoices<Listed extends Entry>({
  items,
  ...owner
}: Owner & { items: readonly Listed[] }): Promise<Listed[]> {
  const codes = await storedCodes(owner);
  // Codes are compared as text, so 12 and "12" are the same choice.
  const byCode = new Map(items.map((item) => [String(item.codeValue), item]));
  // A code without a listed entry is skipped but stays stored.
  return codes.flatMap((code) => byCode.get(code) ?? []);
}

export async function recordCommonPropertyChoice({ item, ...owner }: Owner & { item: Entry }) {
  const code = String(item.codeValue);
  // Removing the code first moves a repeated choice: 5 chosen after 9, 5, 4 gives 5, 9, 4.
  const others = (await storedCodes(owner)).filter((other) => other !== code);
  await AppStorage.save({ key: keyOf(owner), data: [code, ...others].slice(0, MOST_KEPT) });
}
