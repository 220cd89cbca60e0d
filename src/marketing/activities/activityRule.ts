/** The kinds of activities by the number that records bear; a time-limited discount only changes prices. */
export const ActivityType = {
  fullReduction: 8,
  timeLimitDiscount: 9,
  countPrice: 10,
  buyXFreeY: 15,
  nthPiece: 16,
} as const;
export type ActivityType = (typeof ActivityType)[keyof typeof ActivityType];

/** What is reached and what it brings, as typed: 200 and 30, 3 and 99, the 2nd and 5. */
export interface RuleStep {
  num: string;
  value: string;
}

/** An activity's rule in the same form for all kinds. */
export interface ActivityRule {
  /** Several steps, of which a bill reaches one; otherwise one that repeats. */
  isLadder: boolean;
  steps: RuleStep[];
  /** What a full reduction asks of a bill: an amount or a number of pieces. */
  condition: 'money' | 'num';
  /** What it gives. */
  perform: 'money' | 'discount';
}

const PIECES = 3;
const AMOUNT = 2;
const DISCOUNT_STEPS = 21;
const MONEY_STEPS = 22;
const PRICE_STEPS = 27;
const EACH_TIME = 5;

type Figure = number | string;

/** The fields in which a record and a save say a rule. */
export interface RuleFields {
  ruleType?: Figure | null;
  groupValueLimit?: Figure | null;
  num?: Figure;
  price?: Figure;
  execVal?: {
    execType?: Figure;
    execNum?: Figure;
    /** The steps, also as JSON text. */
    execOther?: object[] | string;
    autoExecDouble?: Figure;
    buyNum?: Figure;
    giveNum?: Figure;
  } | null;
}

interface Coding {
  read(record: RuleFields): Pick<ActivityRule, 'isLadder' | 'steps'> & Partial<ActivityRule>;
  /** For the save. */
  write(rule: ActivityRule): RuleFields;
  /** As loaded records and the till have it. */
  store(rule: ActivityRule): RuleFields;
}

const textOf = (given: unknown) => (given === undefined || given === null ? '' : String(given));

function listOf(given: unknown): Partial<RuleStep>[] {
  if (typeof given !== 'string') return Array.isArray(given) ? given : [];
  try {
    return listOf(JSON.parse(given));
  } catch {
    return [];
  }
}

const single = (num: unknown, value: unknown) => ({
  isLadder: false,
  steps: [{ num: textOf(num), value: textOf(value) }],
});

const ladder = (given: unknown) => ({
  isLadder: true,
  steps: listOf(given).map(({ num, value }) => ({ num: textOf(num), value: textOf(value) })),
});

const numbers = ({ steps }: ActivityRule) =>
  steps.map(({ num, value }) => ({ num: Number(num), value: Number(value) }));

const fullReductionType = ({ perform }: ActivityRule) =>
  perform === 'discount' ? DISCOUNT_STEPS : MONEY_STEPS;

const CODINGS: Record<ActivityType, Coding> = {
  [ActivityType.fullReduction]: {
    read({ execVal, groupValueLimit, ruleType }) {
      const { execType, execNum, execOther } = execVal ?? {};
      return {
        ...(Number(execType) === EACH_TIME ? single(groupValueLimit, execNum) : ladder(execOther)),
        condition: Number(ruleType) === PIECES ? 'num' : 'money',
        perform: Number(execType) === DISCOUNT_STEPS ? 'discount' : 'money',
      };
    },
    write(rule) {
      const [{ num, value }] = rule.steps;
      const ruleType = rule.condition === 'num' ? PIECES : AMOUNT;
      if (rule.isLadder) {
        return { ruleType, execVal: { execType: fullReductionType(rule), execOther: rule.steps } };
      }
      const execVal = { execType: String(EACH_TIME), execNum: value, autoExecDouble: '1' };
      return { ruleType, groupValueLimit: num, execVal };
    },
    store(rule) {
      const [{ num, value }] = numbers(rule);
      const ruleType = rule.condition === 'num' ? PIECES : AMOUNT;
      if (!rule.isLadder) {
        const execVal = { execType: EACH_TIME, execNum: value, autoExecDouble: 1 };
        return { ruleType, groupValueLimit: num, execVal };
      }
      const execOther = JSON.stringify(numbers(rule));
      return { ruleType, execVal: { execType: fullReductionType(rule), execOther } };
    },
  },
  // Each of its goods says what it costs.
  [ActivityType.timeLimitDiscount]: {
    read: () => ({ isLadder: false, steps: [] }),
    write: () => ({}),
    store: () => ({}),
  },
  [ActivityType.countPrice]: {
    read({ execVal, groupValueLimit, num, price }) {
      const { execType, execNum, execOther } = execVal ?? {};
      return Number(execType) === PRICE_STEPS
        ? ladder(execOther)
        : single(num ?? groupValueLimit, price ?? execNum);
    },
    write(rule) {
      const steps = numbers(rule);
      return rule.isLadder
        ? { execVal: { execType: String(PRICE_STEPS), execOther: steps } }
        : { price: steps[0].value, num: steps[0].num };
    },
    store(rule) {
      const steps = numbers(rule);
      return rule.isLadder
        ? { execVal: { execType: PRICE_STEPS, execOther: JSON.stringify(steps) } }
        : { groupValueLimit: steps[0].num, execVal: { execNum: steps[0].value } };
    },
  },
  [ActivityType.buyXFreeY]: {
    read({ execVal }) {
      const { autoExecDouble, buyNum, giveNum, execOther } = execVal ?? {};
      return Number(autoExecDouble) === 1 ? single(buyNum, giveNum) : ladder(execOther);
    },
    write(rule) {
      const steps = numbers(rule);
      return rule.isLadder
        ? { execVal: { autoExecDouble: 0, execOther: steps } }
        : { execVal: { autoExecDouble: 1, buyNum: steps[0].num, giveNum: steps[0].value } };
    },
    store(rule) {
      const { execVal } = this.write(rule);
      return { execVal: { ...execVal, autoExecDouble: rule.isLadder ? 2 : 1 } };
    },
  },
  [ActivityType.nthPiece]: {
    read({ execVal }) {
      const { autoExecDouble, execOther } = execVal ?? {};
      return { ...ladder(execOther), isLadder: Number(autoExecDouble) !== 1 };
    },
    write: (rule) => ({
      execVal: { autoExecDouble: rule.isLadder ? 2 : 1, execOther: numbers(rule) },
    }),
    store(rule) {
      return this.write(rule);
    },
  },
};

/** The rule of a record, as it is loaded or as it is sent for a save. */
export const readRule = (type: ActivityType, record: RuleFields): ActivityRule => ({
  condition: 'money',
  perform: 'money',
  ...CODINGS[type].read(record),
});

/** The fields that say a rule in a save. */
export const ruleForm = (type: ActivityType, rule: ActivityRule) => CODINGS[type].write(rule);

/** The fields that say a rule in a record. */
export const ruleRecord = (type: ActivityType, rule: ActivityRule) => CODINGS[type].store(rule);
