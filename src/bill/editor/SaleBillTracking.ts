/*
 * Follows one sale from the opening of its editor to the result of its online payment and sends
 * usage events on the way. `init` decides whether the screen is tracked at all; after that,
 * features and roundings are reported at once and also remembered. `snapshot` freezes them when a
 * save starts, and the record goes to either `complete` or `fail`, whichever comes first. A
 * completed save that isn't pending also opens the way for one `paymentResult`. Free input is
 * mostly reduced to fixed lists of words before it is sent, and amounts to ranges.
 */
import type { EventName } from '../../core/usage/EventName';
import { track } from '../../core/usage/track';
import { BillRecordType } from '../BillRecordType';
import type { BillType } from '../BillType';
import type { SaleForm, SaleFormPayWay } from '../saleForm';
import type { TrackedLine } from './saleClasses';
import { salePayment, saleScene } from './saleClasses';

const VERSION = 'v1';

/** What each field may say; the first value stands for everything else. */
const VALUES = {
  mode: ['new', 'edit', 'copy', 'pending_restore', 'order_convert'],
  entry: ['other', 'home', 'shortcut', 'customer', 'history'],
  ui: ['unknown', 'legacy_portrait', 'legacy_landscape'],
  couponSource: ['inherited_unknown', 'manual', 'auto', 'none'],
  roundMode: ['inherited_unknown', 'decimal', 'unit', 'none'],
  roundSource: ['inherited', 'auto', 'manual', 'none'],
  channel: ['unknown', 'wechat', 'alipay', 'scan'],
};

export const GOODS_SOURCES = ['browse', 'search', 'image', 'camera_scan', 'scanner'];
const LINE_KINDS = ['sale', 'return', 'gift'];

/**
 * The values that each feature may report. A feature that isn't listed is dropped, while an
 * unlisted value of a listed one is sent as `other`. Goods take a source alone or with the kind of
 * line, such as `scanner` or `scanner_gift`.
 */
const FEATURES: Record<string, string[]> = {
  goods_add: [
    ...GOODS_SOURCES,
    ...GOODS_SOURCES.flatMap((source) => LINE_KINDS.map((kind) => `${source}_${kind}`)),
  ],
  goods_remove: ['sku', 'spu'],
  customer: ['scan', 'list', 'clear'],
  coupon: ['select', 'cancel'],
  third_party_coupon: ['select', 'cancel'],
  promotion: ['enable', 'disable'],
  bill_discount: ['manual', 'cancel'],
  salesperson: ['button', 'average', 'single'],
  business_date: ['manual'],
  price_type: ['button', 'manual'],
  payment: ['button'],
  payment_amount_input: ['manual_input', 'account_fill'],
  other_fee: ['manual', 'cancel'],
  points: ['rule', 'cancel'],
  print: ['manual', 'auto'],
  share: ['mini_program'],
  bill_again: ['button'],
  print_preview: ['manual'],
};

/**
 * A feature whose last value is one of these was taken back, so it doesn't count as used when the
 * sale is saved.
 */
const UNDONE = ['cancel', 'clear', 'disable'];
const NETWORK_CODES = ['NETWORK_ERROR', 'ECONNABORTED', 'ETIMEDOUT'];
const NETWORK_TYPES = ['TimeOut', 'NotInternet', 'UnknownError', 'HttpError'];

/** What the statistics read of a bill. */
export interface TrackedBill {
  billType: BillType;
  isOrder?: boolean;
  type?: string;
  date: string;
  discount: number;
  favorMoney: number;
  billPriceType?: { value?: number | string };
  originData?: {
    isPend?: number;
    pendId?: number;
    main?: { isFromCopy?: boolean; srcType?: number };
  } | null;
  detailItems: TrackedLine[];
  /** Where it has others than those of the bill. */
  getSaleTrackingDetails?(): TrackedLine[];
}

export interface SaleFormUse extends Pick<SaleForm, 'couponKeys'> {
  payways: Pick<SaleFormPayWay, 'typeId' | 'money'>[];
}

/** How a save fails, with or without an answer. */
export interface Failure extends Partial<Error> {
  type?: string;
  code?: string;
  errorCode?: number;
}

export interface SaleTrackingContext {
  mode: string;
  entry: string;
  ui: string;
  scene: string;
}

export interface SaleTrackingOptions {
  mode?: string;
  entry?: string;
  ui?: string;
  defaultDate?: string;
  originData?: TrackedBill['originData'];
  editorType?: string;
}

/**
 * One attempt to save. `c` and the rest are taken at its start, so changes to the bill while the
 * save runs don't alter the report. `reported` is shared by success and failure: the first of them
 * uses the record up, and another try needs a new snapshot.
 */
interface SaveRecord {
  c: SaleTrackingContext;
  round: { mode: string; source: string; bucket: string };
  payment: ReturnType<typeof salePayment>;
  used: [feature: string, value: string][];
  attempt: number;
  reported: boolean;
}

const normalize = (field: keyof typeof VALUES, value?: string) =>
  VALUES[field].find((one) => one === value) ?? VALUES[field][0];

const isTracked = (ui?: string) => normalize('ui', ui) !== 'unknown';

/**
 * Names the upper limit that the amount stays below: 0.5 gives `1`, 1 gives `10`, 99 gives `100`,
 * and 100 gives `more`. It expects amounts without a sign, since a negative one would fall under
 * `1`.
 */
function bucketOf(amount: number) {
  if (!amount) return '0';
  return ['1', '10', '100'].find((limit) => amount < Number(limit)) ?? 'more';
}

/** The analytics keep five values in order. */
function safelyTrack(name: keyof typeof EventName, values: string[], extra = {}) {
  try {
    const named = values.map((value, index) => [`v${index + 1}`, value]);
    // The position in the list becomes the name, `v1` for the first, so the order of values is
    // part of each event. What doesn't fit goes into `extra` under its own name.
    track(name, { ...Object.fromEntries(named), ...extra });
  } catch {
    // Statistics never disturb a sale.
  }
}

/** Reports a feature with the context of a sale that is saved already. */
export function trackSaleFeatureWithContext(
  context: SaleTrackingContext | undefined,
  action: string,
  feature: string,
  value = '',
) {
  const known = FEATURES[feature];
  if (!context || !isTracked(context.ui) || !known) return;
  const shown = known.find((one) => one === value) ?? 'other';
  const values = [context.mode, context.scene, feature, shown, context.ui];
  if (action === 'open') safelyTrack('UA_SALE_FEATURE_OPEN', values);
  if (action === 'apply') safelyTrack('UA_SALE_FEATURE_APPLY', values);
}

/**
 * The first match wins. An edited bill that was also put aside is an `edit`, and a copy that was
 * put aside is a `pending_restore`.
 */
function modeOf(type: string | undefined, origin: TrackedBill['originData']) {
  if (type === 'edit') return 'edit';
  if (type === 'pending' || origin?.isPend === 1 || origin?.pendId) return 'pending_restore';
  if (origin?.main?.isFromCopy) return 'copy';
  return origin?.main?.srcType === BillRecordType.RetailStoreBill ? 'order_convert' : 'new';
}

/** How a cashier makes one sale, for the usage statistics. */
export class SaleBillTracking {
  mode: string;
  entry: string;
  ui: string;
  readonly defaultDate: string;
  initialPriceType: string;
  opened = false;
  active = false;
  /**
   * The last value of each feature: a coupon selected and then cancelled stands here as `cancel`.
   */
  readonly applied = new Map<string, string>();
  readonly goodsSources = new Set<string>();
  couponSource = 'inherited_unknown';
  manualDiscount?: number;
  round: { mode: string; source: string; amount: number };
  /**
   * The last automatic rounding reported, as mode and amount, so that working the same one out
   * again sends nothing.
   */
  autoKey?: string;
  sequence = 0;
  lastPayment?: { c: SaleTrackingContext; attempt: number; reported: boolean };

  constructor(
    readonly store: TrackedBill,
    options: SaleTrackingOptions = {},
  ) {
    const type = options.editorType ?? store.type;
    this.mode = normalize(
      'mode',
      options.mode ?? modeOf(type, options.originData ?? store.originData),
    );
    this.entry = normalize('entry', options.entry);
    this.ui = normalize('ui', options.ui);
    this.defaultDate = options.defaultDate ?? store.date;
    this.initialPriceType = this.priceType;
    const amount = Math.abs(store.favorMoney);
    this.round = { mode: 'inherited_unknown', source: 'inherited', amount };
  }

  context(scene?: string): SaleTrackingContext {
    const lines = this.store.getSaleTrackingDetails?.() ?? this.store.detailItems;
    return { mode: this.mode, entry: this.entry, ui: this.ui, scene: scene ?? saleScene(lines) };
  }

  /**
   * May be called again with only what has changed; fields left out keep their values. An unknown
   * `ui` switches tracking off, but the opening is reported only once.
   */
  init({ mode, entry, ui }: SaleTrackingOptions = {}) {
    if (mode) this.mode = normalize('mode', mode);
    if (entry) this.entry = normalize('entry', entry);
    if (ui) this.ui = normalize('ui', ui);
    this.active = isTracked(this.ui);
    if (!this.active || this.opened) return;
    this.opened = true;
    // The price type may have changed since construction. What counts as a change by the cashier
    // is measured from the opening.
    this.initialPriceType = this.priceType;
    const { scene } = this.context();
    safelyTrack('UA_SALE_SCENE_OPEN', [this.mode, this.entry, scene, this.ui, VERSION]);
  }

  feature(action: string, feature: string, value = '') {
    if (!this.active || !FEATURES[feature]) return;
    trackSaleFeatureWithContext(this.context(), action, feature, value);
    if (action !== 'apply') return;
    this.applied.set(feature, value);
    if (feature === 'goods_add') {
      // Cuts off the kind of line: `camera_scan_return` counts as `camera_scan`. The set keeps
      // each source once, however many goods came from it.
      const source = GOODS_SOURCES.find((one) => value === one || value.startsWith(`${one}_`));
      if (source) this.goodsSources.add(source);
    }
    // Read at the moment it is applied, so the bill must hold the new discount before this call.
    if (feature === 'bill_discount') this.manualDiscount = Number(this.store.discount);
    if (feature === 'coupon') this.couponSource = value === 'cancel' ? 'none' : 'manual';
  }

  setCouponSource(source: string) {
    this.couponSource = normalize('couponSource', source);
  }

  roundAssignment(mode: string, source: string, amount = 0, keepAuto = false) {
    this.round = {
      mode: normalize('roundMode', mode),
      source: normalize('roundSource', source),
      amount: Math.abs(amount),
    };
    // Once the rounding is typed or removed, the same automatic one may be reported again, unless
    // the caller asks to keep the key.
    if (!keepAuto && source !== 'auto') this.autoKey = undefined;
  }

  roundApply(mode: string, source: string, amount?: number) {
    this.roundAssignment(mode, source, amount);
    if (!this.active) return;
    const { round, ui } = this;
    const { scene } = this.context();
    if (source === 'manual') {
      safelyTrack('UA_SALE_ROUND_APPLY', [this.mode, scene, round.mode, ui, VERSION]);
    }
    // The amount has lost its sign in `roundAssignment`, so 0.5 and -0.5 give the same key.
    const key = `${round.mode}:${round.amount}`;
    if (source !== 'auto' || key === this.autoKey) return;
    this.autoKey = key;
    const bucket = bucketOf(round.amount);
    safelyTrack('UA_SALE_ROUND_AUTO_APPLIED', [this.mode, scene, round.mode, bucket, ui]);
  }

  roundBlocked(mode: string, reason: string) {
    if (!this.active) return;
    const { scene } = this.context();
    const shown = normalize('roundMode', mode);
    safelyTrack('UA_SALE_ROUND_BLOCKED', [this.mode, scene, shown, reason, this.ui]);
  }

  /** What is known of the sale when its save starts. */
  snapshot(form: SaleFormUse): SaveRecord | undefined {
    if (!this.active) return;
    this.sequence += 1;
    const { mode, source, amount } = this.round;
    return {
      c: this.context(),
      round: { mode, source, bucket: bucketOf(amount) },
      payment: salePayment(form.payways),
      used: this.usedFeatures(form),
      attempt: this.sequence,
      reported: false,
    };
  }

  complete(record?: SaveRecord, isPending = false) {
    if (!record || record.reported) return;
    record.reported = true;
    const { c, round, payment, used, attempt } = record;
    const { mode, scene, entry, ui } = c;
    if (isPending) {
      safelyTrack('UA_SALE_PENDING_SAVE', [mode, scene, entry, ui, VERSION]);
      return;
    }
    // Set only here, after the pending bills have left: a payment result needs a finished sale. A
    // later save replaces it, and its payment may then be reported anew.
    this.lastPayment = { c: { ...c }, attempt, reported: false };
    safelyTrack('UA_SALE_SCENE_SAVE', [mode, scene, entry, ui, VERSION]);
    const rounding = [mode, scene, round.mode, round.source, round.bucket];
    safelyTrack('UA_SALE_ROUND_SAVED', rounding, { ui });
    const paid = [mode, scene, payment.kind, payment.combination, ui];
    safelyTrack('UA_SALE_PAYMENT_SAVED', paid);
    for (const [feature, value] of used) {
      safelyTrack('UA_SALE_FEATURE_USED', [mode, scene, feature, value, ui]);
    }
  }

  fail(record: SaveRecord | undefined, failure: Failure) {
    if (!record || record.reported) return;
    record.reported = true;
    const { mode, scene, ui } = record.c;
    safelyTrack('UA_SALE_SCENE_SAVE_FAIL', [mode, scene, failureKind(failure), ui, VERSION]);
  }

  /** The result of the online payment of the last saved sale; only the first counts. */
  paymentResult(isSuccess: boolean, channel?: string) {
    if (!this.lastPayment || this.lastPayment.reported) return;
    this.lastPayment.reported = true;
    const { mode, scene, ui } = this.lastPayment.c;
    const name = isSuccess ? 'UA_SALE_ONLINE_PAY_SUCCESS' : 'UA_SALE_ONLINE_PAY_FAIL';
    safelyTrack(name, [mode, normalize('channel', channel), scene, ui, VERSION]);
  }

  private get priceType() {
    return String(this.store.billPriceType?.value ?? '');
  }

  /**
   * Corrects the remembered features by what the bill finally holds.
   */
  private usedFeatures(form: SaleFormUse): [string, string][] {
    const used = new Map(this.applied);
    // Its entry knows only the last source; the set of sources gives one event for each instead.
    used.delete('goods_add');
    // The form decides: a coupon that was selected but isn't sent with the bill doesn't count, and
    // one that is sent counts even if nobody selected it here.
    if (form.couponKeys?.length) used.set('coupon', this.couponSource);
    else used.delete('coupon');
    // A discount of 1 leaves the price as it is.
    if (this.manualDiscount === 1) used.delete('bill_discount');
    // A price type or date that differs from the start counts even where no feature was reported
    // for it.
    if (this.priceType !== this.initialPriceType) used.set('price_type', 'manual');
    if (this.store.date !== this.defaultDate) used.set('business_date', 'manual');
    return [
      ...[...this.goodsSources].map((source): [string, string] => ['goods_add', source]),
      ...[...used].filter(([, value]) => !UNDONE.includes(value)),
    ];
  }
}

function failureKind({ type, code, errorCode }: Failure = {}) {
  if (NETWORK_CODES.includes(String(code)) || NETWORK_TYPES.includes(String(type)))
    return 'network';
  // Any other code or type counts as an answer that refused the save. A plain `Error` has neither
  // and stays `unknown`.
  return errorCode === undefined && code === undefined && !type ? 'unknown' : 'business';
}
