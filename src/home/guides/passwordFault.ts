import type { TextKey } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';

/** Which everybody would try first. */
const TOO_SIMPLE = '123456';

/** The text key of what is wrong with a password. An owner's must not be the simplest one. */
export function passwordFault(password: string, isOwner: boolean): TextKey | undefined {
  if (!password) return 'input_pwd';
  if (!Validators.isAccountPwd(password)) return 'passwordLimit';
  return isOwner && password === TOO_SIMPLE ? 'Password is too simple, please reset' : undefined;
}
