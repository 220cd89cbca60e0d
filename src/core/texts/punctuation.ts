import { countText } from './figureText';
import { i18n, t } from './i18n';

/** Chinese and Japanese have marks as wide as their letters, and no blanks between words. */
const isWide = () => /^(zh|ja)/.test(i18n.locale);

/** What stands before something: "Shop: Central Street". The mark is the one that Chinese has there. */
export const captioned = (caption: string, content: unknown = '', mark: '：' | ':' = '：') =>
  isWide() ? caption + mark + content : `${caption}: ${content}`;

/** Names before what holds of them: "【新人券】已停用", "Welcome: stopped". */
export const saidOf = (names: readonly unknown[], said: string) =>
  isWide() ? `【${names.join()}】${said}` : `${names.join(', ')}: ${said}`;

/** A remark behind something: "Cash (default)". */
export const bracketed = (remark: unknown) => (isWide() ? `（${remark}）` : ` (${remark})`);

/** The hint in a field beside its caption. Only short scripts have the room to name that again. */
export const fieldHint = (caption: string) =>
  isWide() ? t('enterValue', { title: caption }) : t('pleaseInput');

/** A number or a name behind something: "Labels (3)", "标签(3)". */
export const counted = (remark: unknown) => (isWide() ? `(${remark})` : ` (${remark})`);

/** A question whose text has no mark of its own. */
export const asked = (question: string) => question + (isWide() ? '？' : '?');

export const listed = (names: readonly unknown[], mark: '、' | '，' = '、') =>
  names.join(i18n.locale === 'ja' ? '、' : isWide() ? mark : ', ');

const WRITTEN_APART = /^[\p{Script=Latin}\p{Script=Cyrillic}\p{Script=Georgian}\p{Script=Thai}]/u;

/** What is written apart in most languages: "3 pcs", "3件". */
export function spaced(first: unknown, next = '') {
  const text = typeof first === 'number' ? countText(first) : first;
  return WRITTEN_APART.test(next) ? `${text} ${next}` : `${text}${next}`;
}
