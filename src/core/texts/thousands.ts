import { i18n } from './i18n';

/** Where decimals stand behind a comma, "7,149" is read as seven and a bit. */
const WITH_BLANKS = ['es', 'ru', 'ka'];

/** The thousands of a figure such as "1,688.40", kept apart as the user's language does it. */
export const thousandsApart = (figure: string, language = i18n.locale) =>
  WITH_BLANKS.includes(language) ? figure.replaceAll(',', '\u00a0') : figure;
