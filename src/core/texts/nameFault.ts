import { t } from './i18n';
import { nameLimit } from './nameLimit';

/**
 * Says that a name is too long. A field that cuts it instead may cut an amount: "满200减30" would promise 3.
 */
export function nameFault(name: string, characters: number) {
  const num = nameLimit(name, characters);
  return name.trim().length > num ? t('nameTooLong', { num }) : undefined;
}
