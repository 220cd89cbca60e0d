import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param } from '../../core/params';
import { authorizationOf } from '../../core/people/authorizations';
import { allow, bossOnly } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { checkCode, sendCode } from '../../core/people/smsCodes';
import { once } from '../../core/records/once';
import { say } from '../../core/texts/say';
import { type Part, resetUnit } from '../resetUnit';

/** Everything else stands on bills, so none of it goes without them. */
const OPTIONS: { code: Part; name: string; requireds: Part[] }[] = [
  { code: 'bills', name: '单据、库存及账目', requireds: [] },
  { code: 'goods', name: '货品资料', requireds: ['bills'] },
  { code: 'customers', name: '客户资料', requireds: ['bills'] },
  { code: 'suppliers', name: '供应商资料', requireds: ['bills'] },
];

const phoneOf = (session: Session) =>
  authorizationOf(session.userId, session)?.account ?? refuse('您的登录授权已取消');

/** The options that were chosen, with those that they require. */
function chosen(codes: unknown): Part[] {
  const given = [codes ?? []].flat();
  const found = OPTIONS.filter(({ code }) => given.includes(code));
  if (!found.length || found.length < given.length) refuse('请选择要清理的数据');
  return [...new Set(found.flatMap(({ code, requireds }) => [code, ...requireds]))];
}

const clearUnit: HandlerOf<'vx-qtr2-unit-carryUnit'> = ({ codes, verifyCode }, session) => {
  const parts = chosen(codes);
  if (param('unit', session.unitId, 'enable_vip_card') === '1') refuse('请先关闭会员卡功能');
  checkCode(phoneOf(session), verifyCode, 'clearing');
  resetUnit(session, parts);
  return { val: 1 };
};

export default {
  'vx-qtr2-unit-carryOpts': allow(bossOnly, () => ({
    rows: OPTIONS.map((option) => ({
      ...option,
      name: say(option.name),
      selected: false,
      mustCheck: false,
    })),
  })),
  'vx-qtr2-unit-sendVerifyCodeToBoss': allow(bossOnly, (_form, session) => {
    const phone = phoneOf(session);
    return { ...sendCode(phone, 'clearing'), val: phone.replace(/(\d{3})\d+(\d{4})$/, '$1****$2') };
  }),
  'vx-qtr2-unit-carryUnit': allow(bossOnly, once(clearUnit)),
} satisfies Handlers;
