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

/** Names one after the other. */
export const listed = (names: readonly unknown[]) =>
  names.join(language.startsWith('zh') ? '、' : ', ');

/** The server's own words for whoever asks now. What people have written stays as it is. */
export const say = <Text>(chinese: Text) =>
  typeof chinese !== 'string' || language.startsWith('zh') ? chinese : (english(chinese) as Text);
