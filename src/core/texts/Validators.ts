const EMOJI =
  /[\u{1F300}-\u{1F5FF}\u{1F600}-\u{1F64F}\u{1F680}-\u{1F6FF}\u{1F7E0}-\u{1F7F0}\u{1F900}-\u{1F9FF}\u{1FA70}-\u{1FAFF}\u{2600}-\u{27BF}\u{1F1E6}-\u{1F1FF}\u{1F170}\u{1F171}\u{1F17E}\u{1F17F}\u{1F18E}\u{1F191}-\u{1F19A}\u{1F201}\u{1F202}\u{1F21A}\u{1F22F}\u{1F232}-\u{1F23A}\u{1F250}\u{1F251}\u{1F004}\u{1F0CF}\u{24C2}\u{203C}\u{2049}\u{2122}\u{2139}\u{A9}\u{AE}\u{2194}-\u{2199}\u{21A9}\u{21AA}\u{2934}\u{2935}\u{231A}\u{231B}\u{2328}\u{23CF}\u{23E9}-\u{23F3}\u{23F8}-\u{23FA}\u{25AA}\u{25AB}\u{25B6}\u{25C0}\u{25FB}-\u{25FE}\u{2B05}-\u{2B07}\u{2B1B}\u{2B1C}\u{2B50}\u{2B55}\u{3030}\u{303D}\u{3297}\u{3299}]|[#*\d]\u{FE0F}?\u{20E3}/u;

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it looks for
const SPECIAL_CHARS = /[¥&'$"<>\u0000-\u0008\u000B\u000C\u000E-\u001F]/;

const MONEY_LIMIT = 100_000_000;

function isPhoneNumber(text: string): boolean {
  return /^1\d{10}$/.test(text);
}

/**
 * One number, however it is written: in digits alone, without what stands before a mobile number of the
 * country in which most shops are. Other countries' codes stay, behind a "+".
 */
function getRealPhone(text: string): string {
  return text
    .normalize('NFKC')
    .replace(/^(\s*(?:\+|00)\d.*?)\(0\)/, '$1') // "+44 (0)20": who dials the code leaves it out
    .replace(/[\s()./\p{Pd}\p{Cf}]/gu, '')
    .replace(/^(\+?0*86)?0?(?=1\d{10}$)/, '')
    .replace(/^\+?00(?=[1-9]\d{7,}$)/, '+');
}

/** Landlines and numbers of other countries are as good as mobile numbers. */
const isAnyPhone = (text: string) => /^\+?\d{5,15}$/.test(text);

/** In two steps: one expression for the whole address takes seconds on some long texts. */
function isUrl(text: string): boolean {
  const address = text.replace(/^https?:\/\//, '');
  return /^[/\w .-]+$/.test(address) && /^[\da-z.-]+\.[a-z.]{2}/.test(address);
}

/** What people may type. The caller says what is wrong. */
export const Validators = {
  isPhoneNumber,
  getRealPhone,
  isAnyPhone,
  isPhoneValid: (text: string) => isPhoneNumber(getRealPhone(text)),
  isNumberOrChar: (text: string) => /^[A-Za-z\d]+$/.test(text),
  isPureNumber: (text: string) => /^\d*$/.test(text),
  isNumberAndWord: (text: string) => /^(?=.*\d)(?=.*[A-Za-z])[A-Za-z\d]+$/.test(text),
  isEmpty: (text?: string | null) => !text?.trim(),
  isIDCard: (text: string) => /^(\d{15}|\d{17}[\dXx])$/.test(text),
  isMoneyOnLimited: (value: number | string) =>
    Math.abs(Number.parseFloat(String(value))) <= MONEY_LIMIT,
  isAccountPwd: (text: string) => /^[A-Za-z\d]{6,16}$/.test(text),
  isUrl,
  hasSpecialChar: (text: string) => SPECIAL_CHARS.test(text),
  hasEmoji: (text: string) => EMOJI.test(text),
};
