import { HIDDEN_CODE } from '../../../src/bill/refund/hiddenCode';
import type { Fields } from '../forms/form';
import { shopParam } from '../params';
import { refuse, type Session } from './session';
import { countTries } from './wrongTries';

export const SECURITY_CODE = 'rofa_security_code';

/** Devices learn only that there is one. */
export const withoutCode = (code: string, value: unknown) =>
  code === SECURITY_CODE && value ? HIDDEN_CODE : value;

/** Where the shop has a code, money goes back online only with it. */
export function checkSecurityCode({ securityCode }: Fields<'securityCode'>, session: Session) {
  const code = shopParam(SECURITY_CODE, session);
  if (!code || session.isRepeated) return;
  if (!securityCode) refuse('请输入安全码');
  const isRight = () => String(securityCode) === code;
  countTries(`security code ${session.userId}`, isRight, '安全码错误');
}
