import type { TextKey } from '../../../core/texts/i18n';

/** How far somebody is with one of the first jobs of a new shop. */
export const TaskStatus = { Uncompleted: 0, InProgress: 1, Completed: 2, ReOpen: 3 } as const;

export type TaskStatus = (typeof TaskStatus)[keyof typeof TaskStatus];

/**
 * What a step means for those that depend on it: an `And` must be done, one of the `Or`s must be, and
 * a `Not` holds up nobody.
 */
type AndOr = 'And' | 'Or' | 'Not';

type Row = readonly [key: string, required: AndOr, ...dependsOn: number[]];

/** The steps of each task in their order, with the numbers of those that come before them. */
const STEPS = {
  createSalesBill: [
    ['createSalesBill', 'And'],
    ['createSalesBillSelCust', 'And', 1],
    ['createSalesBillSelGoods', 'And', 1],
    ['createSalesBillAddGoods1', 'Or', 1],
    ['createSalesBillAddGoods2', 'Or', 1],
    ['createSalesBillAddGoods3', 'Or', 1],
    ['createSalesBillSelColor', 'Or', 1],
    ['createSalesBillAddGoods4', 'Or', 1],
    ['createSalesBillToPay', 'Not', 3],
    ['createSalesBillSelPayAccount', 'And', 9],
    ['createSalesBillInputPayAmount', 'And', 9],
    ['createSalesBillSelPayMethod', 'And', 9],
    ['createSalesBillPay', 'And', 9],
  ],
  createSalesBackBill: [
    ['createSalesBackBillSelSalesBill', 'And'],
    ['createSalesBackBillClickRefund', 'And', 1],
    ['createSalesBackBillClickReturnRefund', 'And', 2],
    ['createSalesBackBillAdjustReturnNum', 'Not', 2],
    ['createSalesBackBillSelGoods', 'Not', 2],
    ['createSalesBackBillClickRefundFillAmount', 'And', 1],
    ['createSalesBackBillConfirmRefund', 'And', 2],
  ],
  usePurScan: [
    ['usePurScan', 'Not'],
    ['usePurScanPriceCalcu', 'Not', 1],
    ['usePurScanExpandSpu', 'Not', 1],
    ['usePurScanOverride', 'Not', 1],
    ['usePurScanEditUI', 'Not', 1],
    ['usePurScanSave', 'Not', 1],
  ],
  createPurBackBill: [
    ['createPurBackBill', 'And'],
    ['createPurBackBillSelNew', 'Not', 1],
    ['createPurBackBillShowProvider', 'Not', 1],
    ['createPurBackBillAutoMatchProvider', 'Not', 1],
    ['createPurBackBillSelGoods', 'And', 1],
    ['createPurBackBillSelGoods1', 'And', 1],
    ['createPurBackBillSelGoods2', 'Not', 6],
    ['createPurBackBillSelGoods3', 'And', 5],
    ['createPurBackBillSelColor', 'Not', 5],
    ['createPurBackBillSelGoodsMinus', 'Not', 5],
    ['createPurBackBillToPay', 'Or', 5],
    ['createPurBackBillNoPay', 'And', 11],
    ['createPurBackBillPay', 'Not', 11],
    ['createPurBackBillPay2', 'Not', 5],
  ],
  createSpu: [
    ['createSpu', 'Not'],
    ['createSpuEditSave', 'Not'],
  ],
  createCustomer: [
    ['createCustomer', 'Not'],
    ['createCustomerSave', 'Not'],
  ],
  createRechargeBill: [
    ['createRechargeBillAddCust', 'Not'],
    ['createRechargeBillSelCust', 'Not'],
    ['createRechargeBillEntry', 'Not'],
    ['createRechargeBillPay', 'Not'],
  ],
  createVipCard: [
    ['createVipCardEdit', 'Not'],
    ['createVipCardEditName', 'Not'],
    ['createVipCardEditLogo', 'Not'],
    ['createVipCardEditBg', 'Not'],
    ['createVipCardEditSave', 'Not'],
  ],
  createMemberRegisterPlan: [
    ['createMemberRegisterPlanAutoGrant', 'Not'],
    ['createMemberRegisterPlanSaveAndEnable', 'Not'],
  ],
  useImageScan: [['imageScanDone', 'Not']],
  usePrintLabel: [
    ['printLabelEntry', 'Not'],
    ['printLabelGoodsCard', 'Not'],
    ['printLabelSelectSource', 'Not'],
    ['printLabelDone', 'Not'],
  ],
  connectCloudScanner: [
    ['cloudScannerOccupyGuide', 'Not'],
    ['cloudScannerNetConfigEntry', 'Not'],
    ['cloudScannerNetConfigPreview', 'Not'],
    ['cloudScannerDone', 'Not'],
  ],
  authEmployee: [
    ['employeeAuthBind', 'Not'],
    ['employeeAuthDone', 'Not'],
  ],
  setSalesPriceRatio: [
    ['setSalesPriceRatioAddRule', 'And'],
    ['setSalesPriceRatioAutoCalc', 'And', 1],
    ['setSalesPriceRatioDone', 'And', 2],
  ],
  enterLedger: [['enterLedger', 'Not']],
  functionSettings: [['functionSettings', 'Not']],
  generalSettings: [['generalSettings', 'Not']],
  dataExport: [['dataExport', 'Not']],
  versionUpgrade: [['versionUpgrade', 'Not']],
  /** The server sees when there is one. */
  createPurBill: [],
  /** Done as soon as the shop can collect. */
  useScanPay: [],
} as const satisfies Record<string, readonly Row[]>;

export type NewbieTaskCode = keyof typeof STEPS;
export type TaskStepKey = (typeof STEPS)[NewbieTaskCode][number][0];

/** The steps that a bubble can show: there are words for them. */
export type ShownStep = {
  [Key in TaskStepKey]: `newbieStep_${Key}` extends TextKey ? Key : never;
}[TaskStepKey];

interface TaskStep {
  key: TaskStepKey;
  required: AndOr;
  dependsOn: TaskStepKey[];
  /** Its end is the end of the task. */
  isLast: boolean;
}

/** These stand on one page, and are shown one after the other. They can be done in any order. */
const IN_TURN: TaskStepKey[] = [
  'createVipCardEditName',
  'createVipCardEditLogo',
  'createVipCardEditBg',
  'createVipCardEditSave',
];

/** What is shown before a step. */
export const shownBefore = (key: TaskStepKey) =>
  IN_TURN.slice(0, Math.max(0, IN_TURN.indexOf(key)));

/** A purchase return may also end without its payment. */
const LAST: TaskStepKey[] = ['createPurBackBillPay'];

export const NewbieTaskSteps = Object.fromEntries(
  Object.entries<readonly Row[]>(STEPS).map(([code, rows]) => [
    code,
    rows.map(
      ([key, required, ...dependsOn], index): TaskStep => ({
        key: key as TaskStepKey,
        required,
        dependsOn: dependsOn.map((number) => rows[number - 1][0] as TaskStepKey),
        isLast: index === rows.length - 1 || LAST.includes(key as TaskStepKey),
      }),
    ),
  ]),
) as Record<NewbieTaskCode, TaskStep[]>;

/** Whether a step's turn has come, after those that are done. */
export function isStepReady(
  step: TaskStep,
  steps: TaskStep[],
  isDone: (key: TaskStepKey) => boolean,
) {
  const before = steps.filter(({ key }) => step.dependsOn.includes(key));
  const ofKind = (kind: AndOr) => before.filter(({ required }) => required === kind);
  const choice = ofKind('Or');
  return (
    ofKind('And').every(({ key }) => isDone(key)) &&
    (!choice.length || choice.some(({ key }) => isDone(key)))
  );
}
