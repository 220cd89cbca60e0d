import { AppAlert } from '../../components/popup/AppAlert';
import { plus } from '../../core/numbers/DecimalMath';
import { type TextKey, t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { findAnswer } from '../../net/findAnswer';
import { KZError } from '../../net/KZError';
import type { ServerResponse } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import type { BillType } from '../BillType';
import { billKind } from '../billKinds';
import type { PayItem } from '../payment/payItems';
import type { SaleForm, SaleFormPayWay } from '../saleForm';
import type { SaveReply } from './BillApiSvc';
import type { BillResult } from './BillResult';
import { goodsKeyOf, lineKey } from './styleMap';

/** A bill as it went out. It is kept with the draft until the server has answered. */
export interface SentBill {
  /** These name the save to the server. */
  hashKey: string;
  id?: number;
  ver?: number;
  content: BillContent;
  /** What its success page shows, but for the server's answer. */
  result: BillResult;
  onlineMoney: number;
  payAccounts: PayItem[];
  /** What was to come on them; an older version doesn't say. */
  dueMoney?: number;
  /** What came from the customer's purse, and whether he repaid his debt. */
  storedWays?: SaleFormPayWay[];
  repaysDebt?: boolean;
  /** What his points paid; an older version doesn't say. */
  points?: { money: number; score: number };
}

type BillContent = ReturnType<typeof contentOf>;

/** What a cashier decides, by the names of the parts. */
export function contentOf({ main, details = [], payways = [] }: SaleForm) {
  const goods = details.map((line) =>
    [goodsKeyOf(line), line.num, line.realPrice, line.typeId ?? 0].join(),
  );
  const paid = payways.map(({ accountId, typeId, money }) => [accountId ?? typeId, money]);
  return {
    goods: goods.sort().join(';'),
    customer: String(main.compId || main.otherShopId || 0),
    salesperson: String(main.ownerIds || main.ownerId || 0),
    businessTime: String(main.proDate),
    payway: [Number(main.totalMoney) || 0, ...paid.sort()].join(';'),
  };
}

/** Taken, returned and given away the same goods are told apart. */
export const pieceKey = (goods: string, num: number, typeId: number | string) =>
  `${lineKey(goods, num)} ${typeId}`;

/** How many pieces there are of each goods. */
export function piecesOf({ goods: lines }: BillContent) {
  const pieces = new Map<string, number>();
  for (const line of lines.split(';').filter(Boolean)) {
    const [goods, num, _price, typeId] = line.split(',');
    const key = pieceKey(goods, Number(num), typeId);
    pieces.set(key, plus(pieces.get(key) ?? 0, Number(num)));
  }
  return pieces;
}

function hasMore(now: BillContent, sent: BillContent) {
  const sold = piecesOf(sent);
  return [...piecesOf(now)].some(([key, num]) => Math.abs(num) > Math.abs(sold.get(key) ?? 0));
}

/** As the bill's own page calls it. */
function titleOf(part: keyof BillContent, type: BillType): TextKey {
  const { party = 'shop', isSold } = billKind(type);
  if (part === 'customer') return party;
  return part === 'salesperson' && !isSold ? 'operator' : part;
}

const PARTS = ['goods', 'customer', 'salesperson', 'businessTime'] as const;
const PAID_PARTS = [...PARTS, 'payway'] as const;

/** The saved bill is no more: what stands in the editor can go on as a new one. */
export const takenBack = (answer: ServerResponse<SaveReply>) =>
  new KZError(NetErrorType.BusinessError, t('billTakenBack', { billNo: answer.data.billNo }), {
    extErrorInfo: answer,
  });

/** The same where the saved bill stays as it is. The user has said so himself, and isn't asked once more. */
const isAnotherBill = (data: SaveReply) =>
  new KZError(NetErrorType.BusinessError, '', { extErrorInfo: { data: { ...data, isEnded: 1 } } });

function asksForUpdate(saved: SaveReply, parts: string[], hasNewGoods: boolean) {
  const { billNo, isChanged } = saved;
  return new Promise<boolean>((resolve, reject) => {
    const question = t('savedBeforeChange', { billNo, parts: listed(parts) });
    const message = [question, isChanged && t('updateReplacesOthers')].filter(Boolean).join('\n');
    const buttons = [
      // It would drop what somebody else wants to pay by now.
      ...(hasNewGoods ? [] : [{ text: t('keepSavedBill'), onPress: () => resolve(false) }]),
      { text: t('makeAnotherBill'), onPress: () => reject(isAnotherBill(saved)) },
      { text: t('updateSavedBill'), onPress: () => resolve(true) },
    ];
    const onSuppressed = () => reject(new Error(''));
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed });
  });
}

/**
 * What became of a save that nobody answered. Where the bill was changed since, the user says whether
 * the saved one is to follow. The payment is worked out anew each time that it opens: before that, it
 * says nothing.
 */
export async function fateOf(
  sent: SentBill,
  bill: { billType: BillType; formData: () => SaleForm },
  isPaying: boolean,
): Promise<{ answer: ServerResponse<SaveReply>; isToUpdate: boolean } | undefined> {
  const answer = await findAnswer(sent);
  if (!answer) return undefined;
  if (answer.data.isEnded) throw takenBack(answer);
  const now = contentOf(bill.formData());
  const changed = (isPaying && billKind(bill.billType).party ? PAID_PARTS : PARTS).filter(
    // A bill that an older version sent says nothing of its payment.
    (part) => now[part] !== (sent.content[part] ?? now[part]),
  );
  const isToUpdate =
    changed.length > 0 &&
    (await asksForUpdate(
      answer.data,
      changed.map((part) => t(titleOf(part, bill.billType))),
      hasMore(now, sent.content),
    ));
  const { billNo, isChanged } = answer.data;
  if (isChanged && !changed.length) AppAlert.alert(t('hint'), t('savedBillHasChanged', { billNo }));
  return { answer, isToUpdate };
}
