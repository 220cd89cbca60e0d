import { ENGLISH } from './english';
import { translator } from './inEnglish';
import { WORDS } from './words';

const english = translator({ ...ENGLISH, ...WORDS });

let language = 'zh-cn';

/** Answers are worked out one after the other, each in the language of whoever asks. */
export function sayingIn<Answer>(asked: unknown, work: () => Answer): Answer {
  const before = language;
  language = String(asked);
  try {
    return work();
  } finally {
    language = before;
  }
}

export const spokenNow = () => language;

export const speaksChinese = () => language.startsWith('zh');

/** Names one after the other. */
export const listed = (names: readonly unknown[]) => names.join(speaksChinese() ? '、' : ', ');

/** Words that make one text: Chinese ones stand without blanks. */
export const joined = (...words: unknown[]) =>
  words.filter((word) => word !== '').join(speaksChinese() ? '' : ' ');

/** The server's own words for whoever asks now. What people have written stays as it is. */
export const say = <Text>(chinese: Text) =>
  typeof chinese !== 'string' || speaksChinese() ? chinese : (english(chinese) as Text);

/** The same for each field that has a text. */
export const inWords = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).map(([name, text]) => [name, say(text)])) as Fields;
