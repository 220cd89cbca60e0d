import { minus, plus } from '../../core/numbers/DecimalMath';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { GIFTS, isOwn, LATER, PURSE, type Said, WAITING, type Way } from '../payment/paymentOf';

/** How tills of before keep what somebody has said of a payment. */
interface FormerChoice {
  accounts?: {
    typed: [id: number, amount: number][];
    /** The account that he chose for what he typed nowhere. */
    restOn?: number;
  };
  /** How much stored money pays at most of what was due beside accounts; null where its switch decides. */
  stored?: {
    typed: [type: BillCustomPayModelType, amount: number | null, beside?: number][];
    isPrincipalOn: boolean;
    isGiftOn: boolean;
  };
  /** Nothing else was to pay. */
  isAllStored?: boolean;
  due?: number;
}

/** What somebody has said of a payment, to be taken up when he comes back to it. */
export interface PaymentChoice extends FormerChoice {
  said?: readonly Said[];
  isReturn: boolean;
  /** Whose money, points and debt it is about. */
  customer?: number | string;
  points: { money: number; score: number };
  repaysDebt: boolean;
}

/** By these ids such tills know what stands for accounts. */
const IDS: Partial<Record<Way, number>> = { [WAITING]: 0, [LATER]: -1 };
const TYPES = {
  [PURSE]: BillCustomPayModelType.balancePay,
  [GIFTS]: BillCustomPayModelType.storedGiftPay,
};

/** For older tills that go on with the bill: what was said of each way, and where the rest comes. */
export function asFormer(said: readonly Said[]): Required<Omit<FormerChoice, 'due'>> {
  const rest = said.find(({ takes }) => takes === 'rest');
  const idOf = ({ way }: Said) => IDS[way] ?? Number(way);
  const paysWith = (own: Way) =>
    said.some(({ way, money, takes }) => way === own && (money || takes));
  return {
    accounts: {
      typed: said.flatMap((one) => (isOwn(one) || one.takes ? [] : [[idOf(one), one.money ?? 0]])),
      ...(rest && !isOwn(rest) && { restOn: idOf(rest) }),
    },
    stored: {
      typed: said
        .filter(isOwn)
        .map(({ way, money = null }) => [way === PURSE ? TYPES[PURSE] : TYPES[GIFTS], money]),
      isPrincipalOn: paysWith(PURSE),
      isGiftOn: paysWith(GIFTS),
    },
    isAllStored: Boolean(rest && isOwn(rest)),
  };
}

export function saidOf(choice: Partial<PaymentChoice>): Said[] {
  const { said, accounts, stored, isAllStored, due } = choice;
  if (said) return [...said];
  const wayOf = (id: number): Way => ({ 0: WAITING, [-1]: LATER })[id] ?? id;
  const { typed = [], restOn } = accounts ?? {};
  const { typed: own = [], isPrincipalOn, isGiftOn } = stored ?? {};
  const amounts = own.map(([type, most, beside = 0]): Said => {
    const isPurse = type === BillCustomPayModelType.balancePay;
    const way = isPurse ? PURSE : GIFTS;
    if (most !== null) {
      const left = due && beside ? Math.max(0, minus(due, beside)) : most;
      return { way, money: Math.min(most, left) };
    }
    return (isPurse ? isPrincipalOn : isGiftOn) ? { way, takes: 'most' } : { way, money: 0 };
  });
  const isOpen = isAllStored && plus(0, ...amounts.map(({ money = 0 }) => money)) > 0;
  const rest = isOpen ? LATER : restOn === undefined ? undefined : wayOf(restOn);
  return [
    ...typed.map(([id, money]) => ({ way: wayOf(id), money })),
    ...amounts,
    ...(rest === undefined ? [] : [{ way: rest, takes: 'rest' } as const]),
  ];
}
