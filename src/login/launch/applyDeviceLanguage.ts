import { deviceLanguages } from '../../platform/deviceLanguages';
import { applyLanguage, LOCALES } from './applyLanguage';

function languageOf(tag: string) {
  const [language] = tag.toLowerCase().split('-');
  if (language === 'zh') return /hant|tw|hk|mo/i.test(tag) ? 'zh-tw' : 'zh-cn';
  return language;
}

/** Whoever isn't logged in yet reads what he reads elsewhere on this device. */
export function applyDeviceLanguage() {
  const known = deviceLanguages()
    .map(languageOf)
    .find((language) => Object.hasOwn(LOCALES, language));
  return applyLanguage(known ?? 'zh-cn');
}
