/*
 * Holds a request for goods while it is being written, from choosing the upstream to saving. The
 * lines live in a map under their `lineKey`, and the totals and styles are worked out from it, so
 * every change goes through that map. A saved bill is taken in by the constructor, while a draft
 * comes back through `goOnWith`; both tell the shared record what the changes began from. Answers
 * that arrive after the provider has changed are dropped, because lines and stock belong to one
 * upstream. After saving, the store empties itself of what was asked for and stays usable.
 */
import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { EntryPages, type PageDraft } from '../../bill/editor/EntryPages';
import type {
  AddedLine,
  BillEditStore,
  StockRow,
} from '../../bill/goodsPicker/kit/BillStoreContext';
import type { KitGoods } from '../../bill/goodsPicker/kit/KitGoods';
import { hasEnded } from '../../bill/saveRefusals';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { FormDraft } from '../../core/saving/FormDraft';
import { SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import {
  type AskReply,
  type UpstreamAsk,
  upstreamAskApi,
} from '../../stock/upstreamRequisition/upstreamAskApi';
import { type Upstream, type UpstreamGoods, upstreamGoodsApi } from '../upstreamGoodsApi';
import { AskGoodsAddGoodsStore } from './AskGoodsAddGoodsStore';
import { AskGroupGoodsAddStore } from './AskGroupGoodsAddStore';
import { lineKey, type WantedLine } from './askShortage';

interface AskForm {
  id?: number;
  ver?: number;
  suppId?: number;
  rem: string;
  details: WantedLine[];
}

interface Typed {
  provider?: Upstream;
  rem: string;
  lines: WantedLine[];
  /** The saved bill as it was when the changes began. */
  before?: AskForm;
  /** On them goods were being entered. */
  pages?: PageDraft[];
}

/**
 * Lists of requests listen for this event; it is sent after a save, and also when a save fails
 * because the bill has ended.
 */
const tellLists = () => EventBus.emit(EventTypes.APPLY_GOODS_BILL_SUCCESS);

export interface WantedStyle {
  key: string;
  lines: WantedLine[];
  num: number;
}

/**
 * Turns the server's numeric ids into strings, because scanned and picked lines carry strings and
 * are compared with them. A bill without details gives no lines.
 */
const linesOf = ({ details = [] }: UpstreamAsk): WantedLine[] =>
  details.map(({ tenantSpuId, colorId, sizeId, num, rem = '', ...names }) => {
    const { code, name, docId, colorName, sizeName } = names;
    const sku = { spuId: String(tenantSpuId), colorId: String(colorId), sizeId: String(sizeId) };
    return { ...sku, num, rem, code, name, docId, colorName, sizeName };
  });

const formOf = (bill: UpstreamAsk): AskForm => {
  const { id, ver, suppId, rem = '' } = bill;
  return { id, ver, suppId, rem, details: linesOf(bill) };
};

/** What the head office or the wholesaler is asked for. */
export class AskGoodsEditStore implements BillEditStore {
  /** Those who can be asked, once they are read. */
  upstreams?: readonly Upstream[] = undefined;
  provider?: Upstream = undefined;
  rem = '';
  readonly lines = observable.map<string, WantedLine>({}, { deep: false });
  readonly inventory = observable.map<string, readonly StockRow[]>({}, { deep: false });
  /** What a bill said that is being changed. */
  private opened = '';
  /**
   * The state that the user's changes are based on; `save` takes `id` and `ver` from here, so it
   * must stay in step with what `record` was opened with.
   */
  private before?: AskForm;
  private readonly record: SharedRecord<AskForm, { data: AskReply }>;
  readonly draft: FormDraft<Typed>;
  readonly entryPages = new EntryPages();
  pagesToOpen: readonly PageDraft[] = [];

  constructor(
    readonly isWr: boolean,
    readonly bill?: UpstreamAsk,
  ) {
    const kind = isWr ? 'link' : 'chain';
    // What another upstream was asked for is another request.
    const name = () => `ask ${kind} ${this.provider?.id}`;
    // `what` is a getter so that the provider is read when the record asks, not when the store is
    // built. It goes through the arrow function `name` because `this` inside the getter would be
    // this options object.
    this.record = new SharedRecord<AskForm, { data: AskReply }>({
      get what() {
        return name();
      },
      send: (form, hashKey) =>
        upstreamAskApi.save({ jsonParam: { ...form, shopId: stores.commonStore.shopId, hashKey } }),
      async readAnew() {
        const { data } = await upstreamAskApi.load({ wrapper: true, jsonParam: { id: bill?.id } });
        return formOf(data);
      },
      // Goods are named without a value, the remark with its text; other fields give undefined.
      textOf: (field, form) => {
        if (field === 'details') return t('goods');
        return field === 'rem' ? { name: t('remark'), value: form.rem } : undefined;
      },
    });
    // A saved bill has a draft under its own id, while new requests share one for each kind,
    // `link` or `chain`. Without changes `read` gives undefined, so there is nothing to keep.
    this.draft = new FormDraft(() => `ask ${bill?.id ?? kind}`, {
      read: () =>
        this.hasChanges
          ? { ...this.typed, before: this.before, pages: this.entryPages.drafts }
          : undefined,
      write: (typed) => this.goOnWith(typed),
    });
    // `lines` and `inventory` are observable maps already and are left out here. The private names
    // have to be given as a type argument, or TypeScript would refuse them as keys.
    makeAutoObservable<AskGoodsEditStore, 'record' | 'before'>(this, {
      entryPages: false,
      pagesToOpen: observableRef,
      record: false,
      draft: false,
      bill: false,
      before: false,
      upstreams: observableRef,
      provider: observableRef,
      lines: false,
      inventory: false,
    });
    // This has to follow the making of `record`, which `take` opens.
    if (bill) this.take(bill);
  }

  private take(bill: UpstreamAsk) {
    this.provider = { id: bill.suppId, name: bill.vxCaption?.suppId ?? '' };
    this.rem = bill.rem ?? '';
    for (const line of linesOf(bill)) this.lines.set(lineKey(line), line);
    this.before = formOf(bill);
    this.record.opened(this.before);
    // Comes last, when provider, remark and lines are filled in: this text is what `hasChanges`
    // compares with later.
    this.opened = JSON.stringify(this.typed);
  }

  private get typed(): Typed {
    const { provider, rem } = this;
    return { provider, rem, lines: [...this.lines.values()] };
  }

  /**
   * Numbers still being entered on open pages count as changes even if no line has been added. A
   * saved bill is compared with its opening text; a new one is changed once it has a line or a
   * remark, and choosing an upstream alone doesn't count.
   */
  get hasChanges() {
    if (this.entryPages.hasEntries) return true;
    if (this.bill) return JSON.stringify(this.typed) !== this.opened;
    return this.lines.size > 0 || Boolean(this.rem);
  }

  private async goOnWith({ provider, rem, lines, before = this.before, pages = [] }: Typed) {
    // What a colleague has saved since isn't replaced by the lines that nobody touched here.
    this.before = before;
    // The record gets the old starting point before the typed values return and before `resume`
    // runs, so that the draft is still measured against the bill it was begun on.
    this.record.opened(before);
    runInAction(() => {
      this.pagesToOpen = pages;
      this.provider = provider;
      this.rem = rem;
      this.lines.replace(lines.map((line) => [lineKey(line), line]));
    });
    await this.record.resume();
  }

  /** Where only one can be asked, he is. */
  async loadUpstreams() {
    const upstreams = await upstreamGoodsApi.upstreams(this.isWr);
    runInAction(() => {
      this.upstreams = upstreams;
      const known = upstreams.find(({ id }) => id === this.provider?.id);
      // A provider found in the list is replaced by the list's own entry. If the list has a single
      // upstream, it is chosen only when there is no provider yet; with several and no match, the
      // present choice stays, even if it is empty.
      if (known || upstreams.length === 1) this.provider = known ?? this.provider ?? upstreams[0];
    });
  }

  /** Another one has other goods. */
  setProvider(provider: Upstream) {
    // Choosing the same upstream again must not clear the lines. A different one clears lines,
    // stock and open pages, but the remark is kept.
    if (provider.id === this.provider?.id) return;
    this.entryPages.end();
    this.provider = provider;
    this.lines.clear();
    this.inventory.clear();
  }

  setRemark(text: string) {
    this.rem = text;
  }

  // --- Goods ------------------------------------------------------------------------------------

  get totalNum() {
    return plus(0, ...[...this.lines.values()].map(({ num }) => num));
  }

  /**
   * Groups the lines by `spuId`, in the order in which each style first appears. Two lines of one
   * style with 2 and 3 pieces give one entry with `num` 5.
   */
  get styles(): WantedStyle[] {
    const styles = new Map<string, WantedLine[]>();
    for (const line of this.lines.values()) {
      styles.set(line.spuId, [...(styles.get(line.spuId) ?? []), line]);
    }
    return [...styles].map(([key, lines]) => ({
      key,
      lines,
      num: plus(0, ...lines.map(({ num }) => num)),
    }));
  }

  numOf(styleId: string) {
    return this.styles.find(({ key }) => key === styleId)?.num ?? 0;
  }

  async updateInventoryWithSpuIds(styleIds: readonly string[]) {
    const { provider } = this;
    if (!provider || !styleIds.length) return;
    const rows = await upstreamGoodsApi.stockOf(provider.id, styleIds);
    // The user may have chosen another upstream while the stock was being read; these rows would
    // then be shown for the wrong one.
    if (provider.id !== this.provider?.id) return;
    runInAction(() => {
      // Each requested id gets an entry, an empty one if no row came for it, so a style without
      // stock differs from one that hasn't been read.
      for (const id of styleIds) {
        this.inventory.set(
          id,
          rows.filter(({ tenantSpuId }) => String(tenantSpuId) === id),
        );
      }
    });
  }

  listGoods() {
    return new AskGoodsAddGoodsStore(this);
  }

  openStyle(goods: KitGoods, typed?: readonly AddedLine[]) {
    return new AskGroupGoodsAddStore(this, goods, typed);
  }

  /** The goods by their ids, as the upstream calls them. */
  async goodsOf(styleIds: string[]): Promise<Map<string, UpstreamGoods>> {
    const jsonParam = { suppId: this.provider?.id, spuIds: styleIds.join() };
    const { data } = await upstreamGoodsApi.list({ jsonParam });
    return new Map(data.rows.map((goods) => [String(goods.tenantSpuId), goods]));
  }

  /** Adds to what is on the bill already. */
  async addDetails(added: readonly AddedLine[]) {
    const { provider } = this;
    // Only lines that aren't on the bill need names from the upstream; if all are known, nothing
    // is requested.
    const unknown = added.filter((line) => !this.lines.has(lineKey(line)));
    const styleIds = [...new Set(unknown.map(({ spuId }) => spuId))];
    const goods = styleIds.length ? await this.goodsOf(styleIds) : new Map<string, UpstreamGoods>();
    // The lines were picked from the former upstream's goods and don't belong on the bill of
    // another.
    if (provider?.id !== this.provider?.id) return;
    runInAction(() => {
      for (const line of added) {
        const key = lineKey(line);
        // The map is read again for each line, so the same key twice in `added` adds up: with 1
        // and 1 the first makes the line and the second raises it to 2.
        const known = this.lines.get(key) ?? named(line, goods.get(line.spuId));
        this.lines.set(key, { ...known, num: plus(this.lines.get(key)?.num ?? 0, line.num) });
      }
    });
  }

  /** A line as somebody saw it gets another number or remark; pieces that came since stay. */
  changeLine(line: WantedLine, { num = line.num, rem = line.rem }: Partial<WantedLine>) {
    const key = lineKey(line);
    const current = this.lines.get(key) ?? line;
    // Applies the difference, not the number itself. If the user saw 5 and typed 8 while a scan
    // had raised the line to 7, it becomes 7 + (8 − 5) = 10. A result of zero or less removes the
    // line.
    const changed = { ...current, num: plus(current.num, minus(num, line.num)), rem };
    if (changed.num > 0) this.lines.set(key, changed);
    else this.lines.delete(key);
  }

  deleteStyle({ lines }: WantedStyle) {
    for (const line of lines) this.lines.delete(lineKey(line));
  }

  // --- Saving -----------------------------------------------------------------------------------

  /** What keeps it from being asked for. */
  refusal(): string | undefined {
    // The upstream is asked about first, since goods can't be chosen without one. A remark alone
    // is a change worth keeping, but not enough to save.
    if (!this.provider) return t('chooseUpstreamFirst');
    return this.lines.size ? undefined : t('nonBillCantSave');
  }

  /** `wanted` stood on the bill when the user pressed; `lines` is what is asked for of it. */
  async save(lines: readonly WantedLine[], wanted = lines) {
    // A new request has no `id`, so neither `id` nor `ver` is sent.
    const { id, ver } = this.before ?? {};
    const form = { suppId: this.provider?.id, rem: this.rem, details: [...lines] };
    try {
      const { data } = await this.record.save({ ...(id && { id, ver }), ...form });
      // Runs only once the server has accepted the request; after an error the lines, remark and
      // pages stay as they were.
      this.startAnew(wanted);
      tellLists();
      return data;
    } catch (error) {
      // The pages beneath still show it as open.
      if (hasEnded(error as KZError)) tellLists();
      throw error;
    }
  }

  /** The next one is for the same upstream, and begins with what was scanned since the user pressed. */
  private startAnew(wanted: readonly WantedLine[]) {
    this.entryPages.end();
    const done = new Map(wanted.map((line) => [lineKey(line), line.num]));
    this.rem = '';
    this.inventory.clear();
    for (const [key, line] of this.lines) {
      // Takes off what stood there when the user pressed: of 7 pieces with 5 in `wanted`, 2 remain
      // for the next request. A line scanned since has no entry in `done` and stays whole.
      const num = minus(line.num, done.get(key) ?? 0);
      if (num > 0) this.lines.set(key, { ...line, num });
      else this.lines.delete(key);
    }
    // Compared with an empty list, so pieces left over count as changes of a saved bill, and none
    // left means no changes.
    this.opened = JSON.stringify({ ...this.typed, lines: [] });
    if (!this.bill) this.record.opened();
  }
}

/**
 * Gives a picked line the names it is shown with. It throws if the upstream doesn't have the goods
 * in this colour and size, so no nameless line gets on the bill.
 */
function named(line: AddedLine, goods?: UpstreamGoods): WantedLine {
  const isSame = ({ colorId, sizeId }: { colorId: number; sizeId: number }) =>
    String(colorId) === line.colorId && String(sizeId) === line.sizeId;
  const sku = goods?.skus.find(isSame);
  if (!goods || !sku) throw new Error(t('upstreamLacksGoods'));
  const { code, name, docId } = goods;
  const { colorName, sizeName } = sku;
  return { ...line, rem: '', code, name, docId, colorName, sizeName };
}
