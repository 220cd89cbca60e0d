import type { TextKey } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';

/** The text key of what is wrong when one's own password changes. */
export function changeFault(old: string, next: string): TextKey | undefined {
  if (!old) return 'oldPassCantBeNull';
  if (!next) return 'newPassCantBeNull';
  if (![old, next].every(Validators.isAccountPwd)) return 'passwordLimit';
  return old === next ? 'cantSameWithOld' : undefined;
}
