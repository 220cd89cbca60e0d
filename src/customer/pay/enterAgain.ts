import { runInAction } from 'mobx';
import { askWhose, bothValues } from '../../core/saving/askWhose';

/** Something that can be entered, and how it is entered again. */
interface Entry {
  name: string;
  value: unknown;
  /** The value, where people read something else. */
  text?: string;
  enter: () => void;
}

export type Entries = Record<string, Entry>;

const textOf = ({ value, text = String(value) }: Entry) => text;

const changedIn = (entries: Entries, before: Entries) =>
  Object.keys({ ...before, ...entries }).filter(
    (key) => entries[key]?.value !== before[key]?.value,
  );

/**
 * Others have saved the form since it was opened, and it shows `now` what they made of it. Enters again
 * what was `typed` here. Where both changed the same, the user decides. Names what is new to him.
 */
export async function enterAgain(before: Entries, typed: Entries, now: Entries) {
  const own = changedIn(typed, before).filter((key) => typed[key] && now[key]);
  const theirs = changedIn(now, before).filter((key) => now[key]?.value !== typed[key]?.value);
  const both = own.filter((key) => theirs.includes(key));
  const parts = both.map((key) => bothValues(now[key].name, textOf(now[key]), textOf(typed[key])));
  // Where nobody answers, nothing that is saved gets lost.
  const isOwn = parts.length > 0 && (await askWhose(parts).catch(() => 'now')) === 'typed';
  runInAction(() => {
    for (const key of own) if (isOwn || !both.includes(key)) typed[key].enter();
  });
  const news = isOwn ? theirs.filter((key) => !both.includes(key)) : theirs;
  return [...new Set(news.map((key) => (now[key] ?? before[key]).name))];
}
