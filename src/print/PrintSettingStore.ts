/*
 * Holds the editable print settings of one kind of bill, or of the shop's labels, and carries them
 * to the server and back. `isTag`, fixed at construction, decides which of two paths a read or a
 * save takes: labels go through `template`, bills through `bill`. A read fills the observable maps
 * and then tells the record what was opened; a save gathers the maps into one form again. For
 * bills `setupBillPrintConfig` has to run before `fetchSetting`, since saved columns are laid over
 * those that already stand there.
 */
import { makeAutoObservable, observable, runInAction } from 'mobx';
import { BillType } from '../bill/BillType';
import { NewestRequest } from '../core/loading/NewestRequest';
import { saveParameters } from '../core/parameters/saveParameter';
import { fieldTexts, isSame, SharedRecord } from '../core/saving/SharedRecord';
import { SharedSetting } from '../core/saving/SharedSetting';
import { stores } from '../core/stores';
import { type TextKey, t } from '../core/texts/i18n';
import { BillPrintConfigItem } from './BillPrintConfigItem';
import { type LabelTemplates, shopLabels } from './labelTemplates';
import { offeredColumns } from './offeredColumns';
import { PrintApi, type SavedTemplate } from './PrintApi';
import { BillPrintConfigItemColName } from './printColumns';
import { type PrintSettings, type PrintSettingValues, printBillTypeOf } from './printSettings';
import { TAG_FIELDS, type TagField, type TagTemplate } from './TagTemplate';

export type SettingValue = boolean | number | string | undefined;

/** A field of a label with its names. */
export interface TagDataSource extends TagField {
  name: string;
  showName: string;
}

/**
 * Several fields share one text, so a change of `width` and one of `high` both go by the name of
 * the label's size.
 */
const TEMPLATE_PARTS: Record<string, TextKey> = {
  defaultFlag: 'defaultTemplate',
  width: 'labelSize',
  high: 'labelSize',
  print: 'labelFields',
  prefix: 'labelFields',
  printCount: 'labelNumbers',
  printCountByStockNum: 'labelNumbers',
  marginTop: 'labelLayout',
  leftSize: 'labelLayout',
  lineMarginBottom: 'labelLayout',
  contrast: 'labelPrinterSettings',
  speed: 'labelPrinterSettings',
};

/** What stands in the `setting` of a kind of bill, and what beside it. */
const billPartOf = fieldTexts(
  { printTitle: 'paperTitle', printFooter: 'paperFooter', printCount: 'paperCopies' },
  {
    enable: 'whatBillsSay',
    detSuppressRepeatSpu: 'suppressRepeatedStyles',
    enableSeparateLinePrint: 'enableSeparateLinePrint',
    ticketPaperInterval: 'tPIntervalTime',
    numberOfPageNotPrintBarcode: 'qRCodeNotPrintedAtXPage',
  },
);

const isBarcode = (name: string) => name === 'barcode';

/**
 * Gives an entry for each of `TAG_FIELDS`, in their order, whatever the saved template holds.
 * Without saved fields `code` is printed with its title and a colon before it, `brand` is not
 * printed, and `barcode` has no prefix. A saved field that `TAG_FIELDS` doesn't name is left out.
 */
function tagDataSource(fields: TagTemplate['fields'] = {}) {
  return TAG_FIELDS.map(({ name, title, isStandard }): [string, TagDataSource] => {
    const showName = t(title);
    const standard: TagField = {
      print: isStandard ? 1 : 0,
      prefix: isBarcode(name) ? '' : `${showName}:`,
    };
    // The saved field comes last, so its `print` and `prefix` win over the standard ones.
    return [name, { name, showName, ...standard, ...fields[name] }];
  });
}

/** How one kind of bill, or the shop's labels, are printed where printers have no templates. */
export class PrintSettingStore {
  /**
   * For labels this is the whole template except its `fields`, with `id` and `ver` among the
   * values; for bills it is the `setting` part alone.
   */
  readonly setting = observable.map<string, SettingValue>();
  /**
   * Keyed by the name shown to the user, not by `serverKey`.
   */
  readonly billShowConfig = observable.map<string, BillPrintConfigItem>();
  readonly tagPrintDataSource = observable.map<string, TagDataSource>();
  tagTemplates: TagTemplate[] = [];
  isTagTemplatesVisible = false;
  enableSeparateLinePrint = false;
  ticketPaperInterval = 1;
  numberOfPageNotPrintBarcode = 0;
  /** Nothing can be saved before that. */
  isLoaded = false;

  private readonly reads = new NewestRequest();
  private readonly template: SharedRecord<TagTemplate, SavedTemplate>;
  private readonly bill: SharedSetting<PrintSettings>;
  readonly isTag: boolean;

  constructor(
    readonly billType: BillType,
    private readonly labels: LabelTemplates = shopLabels,
  ) {
    this.isTag = billType === BillType.TAG;
    this.template = new SharedRecord<TagTemplate, SavedTemplate>({
      what: labels.what,
      send: labels.save,
      // Reads into a second store, so that the form on the page keeps what the user has entered.
      // The id is taken when this runs, because a new template gets its id only with its first
      // save.
      readAnew: async () => {
        const now = new PrintSettingStore(billType, labels);
        await now.fetchSetting({ id: Number(this.setting.get('id')) });
        return now.templateForm;
      },
      textOf: fieldTexts({ name: 'templateName' }, TEMPLATE_PARTS),
    });
    this.bill = new SharedSetting<PrintSettings>({
      send: PrintApi.savePrintSetting,
      // The columns are set up first: `takeSettings` fills in items that exist and adds none, so
      // without this step the settings read anew would have no columns.
      readAnew: async () => {
        const now = new PrintSettingStore(billType);
        now.setupBillPrintConfig();
        await now.fetchSetting();
        return now.settings;
      },
      textOf: (field, { setting }) => billPartOf(field, setting),
    });
    // Comes last, when the fields it makes observable exist. The three exceptions never change
    // after construction; `labels` is named in the type argument because a private field isn't
    // otherwise accepted as a key.
    makeAutoObservable<PrintSettingStore, 'labels'>(this, {
      billType: false,
      isTag: false,
      labels: false,
    });
  }

  /**
   * False also before the first read, while the map is empty.
   */
  get hasBarcode() {
    return this.tagPrintDataSource.get('barcode')?.print === 1;
  }

  printBillType() {
    return printBillTypeOf(this.billType);
  }

  setIsTagTemplatesVisible(flag: boolean) {
    this.isTagTemplatesVisible = flag;
  }

  setValue(name: string, value: SettingValue) {
    this.setting.set(name, value);
  }

  setTicketPaperInterval(seconds: number) {
    this.ticketPaperInterval = seconds;
  }

  setPageWithoutBarcode(page: number) {
    this.numberOfPageNotPrintBarcode = page;
  }

  setBalanceFont(flag: boolean) {
    // The map's keys are shown names, so the column is looked for by `col.name`, and the last
    // match counts. A bill without such a column is left as it is. The font goes to the server
    // with the next save.
    const balance = [...this.billShowConfig].findLast(([, { col }]) => col.name === 'balance');
    if (!balance) return;
    const [name, item] = balance;
    item.font = flag ? 2 : 0;
    this.billShowConfig.set(name, item);
  }

  /** The columns as they are before anybody changed them. */
  setupBillPrintConfig() {
    const { commonStore } = stores;
    const columns = offeredColumns(this.billType, commonStore);
    // A kind of bill that offers no columns keeps what the map held, since the clearing comes
    // later.
    if (!columns.length) return;
    const { Color, Size } = BillPrintConfigItemColName;
    // Colour and size bear the names that the shop gives its two specifications; the other columns
    // get translated titles.
    const ownNames: Record<string, string> = {
      [Color]: commonStore.spec1.name,
      [Size]: commonStore.spec2.name,
    };
    this.billShowConfig.clear();
    for (const { name, title, sumbar, weight, ...column } of columns) {
      const colsname = ownNames[name] ?? t(title);
      const { serverKey, enable, show, enableEditWeight } = column;
      const col = { name, align: 'left' as const, sumbar };
      const own = { serverKey, enable, show, enableEditWeight, colsname, col };
      // The shown name is the key, so of two columns with the same name the later one would
      // replace the earlier.
      this.billShowConfig.set(colsname, new BillPrintConfigItem({ ...own, defaultWeight: weight }));
    }
  }

  // --- The server's side ------------------------------------------------------------------------

  /** The settings of this kind; for labels the template named, or the shop's default. */
  fetchSetting({ id }: { id?: number } = {}) {
    // Blocks saving until the answer has been taken in; after a failed read it stays that way.
    this.isLoaded = false;
    if (this.isTag) {
      return this.reads.apply(this.labels.read(id), (template) => this.takeTemplate(template));
    }
    return this.reads.apply(PrintApi.fetchPrintSetting(this.printBillType()), (settings) =>
      this.takeSettings(settings),
    );
  }

  /**
   * Without a template the labels get an empty `setting` and the standard fields, and they count
   * as loaded, so that a first template can be saved.
   */
  private takeTemplate(template?: Partial<TagTemplate>) {
    const { fields, ...setting } = template ?? {};
    this.setting.replace(Object.entries(setting) as [string, SettingValue][]);
    this.tagPrintDataSource.replace(tagDataSource(fields));
    this.isLoaded = true;
    // Has to follow both replacements, because `templateForm` is built from those maps. A template
    // without an id is opened as `undefined`: there is nothing on the server to compare it with.
    this.template.opened(template?.id ? this.templateForm : undefined);
  }

  private takeSettings({ columns, setting, ...values }: PrintSettings) {
    this.setting.replace(Object.entries(setting));
    // An item whose `serverKey` the server doesn't send keeps its values, and a saved column
    // without an item is dropped.
    for (const item of this.billShowConfig.values()) {
      const saved = columns[item.serverKey];
      // Weight and font are reset first, or a saved column that lacks them would leave the old
      // ones standing: an item with font 2 that meets a saved `enable` alone ends with font 0.
      if (saved) Object.assign(item, { weight: undefined, font: 0 }, saved);
    }
    this.enableSeparateLinePrint = values.enableSeparateLinePrint;
    this.ticketPaperInterval = values.ticketPaperInterval;
    this.numberOfPageNotPrintBarcode = values.numberOfPageNotPrintBarcode;
    this.isLoaded = true;
    // Read back from the store after all values are set, so that the record gets the same shape
    // that a later save will send.
    this.bill.opened(this.settings);
  }

  /** Gives true when the page shows more than it did: others had changed the same too. */
  async saveSetting() {
    // What wasn't loaded would go over the shop's settings as the standard ones.
    if (!this.isLoaded) throw new Error(t('printSettingsNotLoaded'));
    if (this.isTag) return this.saveTemplate();
    return this.saveBillSettings();
  }

  private async saveBillSettings() {
    const { bill, settings: form } = this;
    await bill.save(form);
    // When the record holds nothing saved, the form itself counts as saved and the answer is
    // false.
    const { saved = form } = bill;
    // Compares contents, so an equal copy doesn't make the page fill itself again.
    const hasOthersChanges = !isSame(saved, form);
    if (hasOthersChanges) this.takeSettings(saved);
    return hasOthersChanges;
  }

  /**
   * Of a column only what the user can change goes out, under its `serverKey`; names and alignment
   * stay here.
   */
  private get settings(): PrintSettings {
    const columns = [...this.billShowConfig.values()].map(({ serverKey, enable, weight, font }) => [
      serverKey,
      { enable, weight, font },
    ]);
    return {
      printBillType: this.printBillType(),
      columns: Object.fromEntries(columns),
      setting: Object.fromEntries(this.setting) as PrintSettingValues,
      enableSeparateLinePrint: this.enableSeparateLinePrint,
      ticketPaperInterval: this.ticketPaperInterval,
      numberOfPageNotPrintBarcode: this.numberOfPageNotPrintBarcode,
    };
  }

  private get templateForm(): TagTemplate {
    const fields = [...this.tagPrintDataSource].map(([name, { print, prefix }]) => [
      name,
      { print, prefix },
    ]);
    const { shopId } = stores.commonStore;
    const setting = Object.fromEntries(this.setting) as unknown as TagTemplate;
    // The shop and the fields stand after the spread, so the current `shopId` replaces one that
    // came with the template.
    return { ...setting, shopId, fields: Object.fromEntries(fields) };
  }

  private async saveTemplate() {
    const { template, templateForm: form } = this;
    const { id, ver } = await template.save(form);
    // The new `id` and `ver` go over those in the form, which may have had none. The next save
    // then builds on this version.
    const saved = { ...(template.saved ?? form), id, ver };
    // Compares the objects, not their contents: anything but the very form that was sent counts as
    // holding others' changes.
    const hasOthersChanges = template.saved !== form;
    // What follows an `await` is outside the action, so the changes need one of their own.
    runInAction(() => {
      if (hasOthersChanges) this.takeTemplate(saved);
      else this.setting.merge({ id, ver });
    });
    // Stands after the update because `takeTemplate` also calls `opened`, with a form it has
    // rebuilt; the last call holds.
    template.opened(saved);
    return hasOthersChanges;
  }

  async fetchTagPrintTemplates(): Promise<TagTemplate[]> {
    const { shopId } = stores.commonStore;
    const { data } = await PrintApi.fetchTagTemplates({ jsonParam: { shopId } });
    const templates = data.rows ?? [];
    runInAction(() => {
      // The user may have changed shops during the request. Then the list is not shown, though the
      // caller still gets it.
      if (shopId === stores.commonStore.shopId) this.tagTemplates = templates;
    });
    return templates;
  }

  async setDefaultTagTemplate({ id }: { id: number }) {
    await PrintApi.setDefaultTagTemplate({ jsonParam: { id } });
  }

  /** "1" or "2": the sizes of a sale stand as columns. Then its goods are entered by style, too. */
  async savePrintSizeHead(mode: string) {
    // Who may not change the shop's parameters can still choose the columns.
    if (mode === stores.commonStore.salesPrintSizehead) return;
    // Mode "1" sends both parameters, mode "2" just the first, since spreading `false` adds
    // nothing.
    await saveParameters({
      sales_print_sizehead: mode,
      ...(mode === '1' && { merge_color_and_size: '1' }),
    });
  }
}
