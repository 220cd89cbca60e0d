import { deviceLanguages } from '../../platform/deviceLanguages';
import { applyLanguage, LOCALES } from './applyLanguage';

function languageOf(tag: string) {
  const [language] = tag.toLowerCase().split('-');
  if (language === 'zh') return /hant|^zh-(tw|hk|mo)/i.test(tag) ? 'zh-tw' : 'zh-cn';
  return language;
}

/** Whoever isn't logged in yet reads what he reads elsewhere on this device, or English. */
export function applyDeviceLanguage() {
  const read = deviceLanguages().map(languageOf);
  const known = read.find((language) => Object.hasOwn(LOCALES, language));
  return applyLanguage(known ?? (read.length ? 'en' : 'zh-cn'));
}
