import { makeAutoObservable, runInAction } from 'mobx';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { fieldTexts, SharedRecord } from '../../core/saving/SharedRecord';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { LanguageType } from '../LanguageType';
import { PrintApi } from '../PrintApi';
import { PrintManager } from '../PrintManager';
import {
  ConnectType,
  newPrinter,
  type PrintTemplate,
  type StoredTemplate,
  storedTemplate,
  templateFrom,
} from '../PrintTemplate';
import { resolveConfigScenes } from '../printerSetup';
import { printBillTypeOf } from '../printSettings';
import { SceneType } from '../SceneType';
import { PrinterTypeStore } from './PrinterTypeStore';
import { printedBills } from './printedBills';
import { sceneLabel } from './sceneLabel';

type Connection = PrintTemplate['connectTypeId'];

const CHANNEL = 6;

const PARTS: Record<string, TextKey> = {
  name: 'configName',
  code: 'cloudBoxCode',
  scene: 'printType',
  printerTypeId: 'selPrinterType',
  printLanguage: 'printLanguage',
  pauseTime: 'tPIntervalTime',
  ...Object.fromEntries(
    printedBills.map(({ billType }) => [printBillTypeOf(billType), 'paperCopies']),
  ),
};

/** One printer with what it prints, as the form has it. */
export class PrintTemplateEditStore {
  model: PrintTemplate;
  readonly types = new PrinterTypeStore();
  /** Whoever saves waits for it. It never fails: the user can choose the type himself. */
  typeSearch: Promise<void> = Promise.resolve();
  /** What labels are printed in that aren't Korean. */
  readonly usualLanguage: LanguageType;
  private saved: string;
  private readonly shopCopies = new Map<string, number>();
  /** What the chosen printer is for. */
  private usualScene: SceneType = SceneType.bill;
  private readonly record = new SharedRecord<StoredTemplate, number | undefined>({
    what: 'printer template',
    send: (form, hashKey) => PrintApi.saveTemplate(templateFrom(form), hashKey),
    readAnew: async () => {
      const printers = await PrintApi.fetchTemplates(stores.commonStore.shopId);
      const now = printers.find(({ id }) => id === this.model.id);
      return storedTemplate(now ? templateFrom(now) : this.model);
    },
    textOf: fieldTexts({}, PARTS),
  });
  private readonly isSameSession = captureSession();

  /** `code` is that of a cloud box which gets one more thing to print. */
  constructor(connectTypeId: Connection, template?: PrintTemplate, code?: string) {
    const fresh = newPrinter({
      connectTypeId,
      code,
      clientDeviceNo: stores.commonStore.shopId,
      printChannelId: CHANNEL,
      scene: SceneType.bill,
    });
    this.model = { ...(template ?? fresh) };
    const { printLanguage } = this.model;
    this.usualLanguage = printLanguage === LanguageType.KO ? fresh.printLanguage : printLanguage;
    this.types.connectType = connectTypeId;
    if (template) this.record.opened(storedTemplate(template));
    makeAutoObservable<PrintTemplateEditStore, 'record' | 'isSameSession'>(this, {
      types: false,
      usualLanguage: false,
      typeSearch: false,
      record: false,
      isSameSession: false,
    });
    this.saved = this.content;
  }

  get isCloudBox() {
    return this.model.connectTypeId === ConnectType.cloudBox;
  }

  get hasChanges() {
    return this.content !== this.saved;
  }

  private get content() {
    return JSON.stringify([this.model, [...this.model.printNumMap]]);
  }

  get printerTypeName() {
    const own = String(this.model.printerTypeId);
    return this.types.allPrinterTypes.find(({ id }) => String(id) === own)?.name;
  }

  change(fields: Partial<PrintTemplate>) {
    Object.assign(this.model, fields);
  }

  /** The maker knows by its code what kind of printer a cloud box is. */
  takeCode(code: string) {
    this.change({ code });
    this.typeSearch = this.findType(code).catch(() => undefined);
    return this.typeSearch;
  }

  private async findType(code: string) {
    const printerMac = code.trim();
    if (!printerMac) return;
    const sn = stores.userStore.user?.uniCode;
    const { data } = await PrintApi.identifyPrinter({ printerMac, sn });
    const printerTypeId = Number(data?.printerType);
    if (!printerTypeId || this.model.code !== code) return;
    this.fill({ printerTypeId, scene: this.sceneFor(data?.configScenes) });
  }

  /** What a new printer is set up for, unless the user has chosen something else. */
  sceneFor(configScenes?: string) {
    const { id, scene } = this.model;
    const isChosen = id !== undefined || scene !== this.usualScene;
    [this.usualScene] = resolveConfigScenes(configScenes);
    return isChosen ? scene : this.usualScene;
  }

  /** What the form fills in by itself isn't yet a change of the user's. */
  private fill(fields: Partial<PrintTemplate>) {
    const isUntouched = !this.hasChanges;
    this.change(fields);
    if (isUntouched) this.saved = this.content;
  }

  setTemplateName(name: string) {
    this.model.name = name;
  }

  /** What holds for a printer that doesn't say it itself. */
  async loadShopCopies() {
    const codes = printedBills.map(({ billType }) => printBillTypeOf(billType));
    const settings = await Promise.all(codes.map(PrintApi.fetchPrintSetting));
    runInAction(() => {
      for (const [place, { setting }] of settings.entries()) {
        this.shopCopies.set(codes[place], setting.printCount ?? 1);
      }
    });
  }

  copiesOf(code: string) {
    return this.model.printNumMap.get(code) ?? this.shopCopies.get(code) ?? 1;
  }

  /** How many papers a kind of bill gets, by the code that the print settings give it. */
  setCopies(code: string, count: number) {
    this.model.printNumMap.set(code, count);
  }

  /** There may be only one type that a new printer can be. */
  async loadTypes() {
    await this.types.load();
    const [only, ...others] = this.types.dataSource;
    if (!this.model.printerTypeId && only && !others.length) this.fill({ printerTypeId: only.id });
  }

  /** What a printer lacks before it can print. */
  get problem(): string | undefined {
    const { code, printerMac, printerTypeId } = this.model;
    if (this.isCloudBox && !code?.trim()) return t('pleaseSetCloudBoxCode');
    if (!this.isCloudBox && !printerMac) return t('pleaseSelPrinterTip');
    return printerTypeId ? undefined : t('pleaseSelPrinterType');
  }

  async save() {
    if (this.problem) throw new Error(this.problem);
    const { model } = this;
    const name = model.name.trim() || sceneLabel(model.scene);
    const form = storedTemplate({ ...model, name, code: model.code?.trim() });
    const before = this.content;
    const id = await this.record.save(form);
    // The next save goes over this record, from wherever the user comes back.
    const saved = { ...(this.record.saved ?? form), id };
    this.record.opened(saved);
    runInAction(() => {
      const isUntouched = this.content === before;
      Object.assign(model, isUntouched ? templateFrom(saved) : { id, name });
      if (isUntouched) this.saved = this.content;
    });
    if (!this.isSameSession()) return;
    await loadInBackground(() => PrintManager.shared().print3TemplateManager.loadTemplate());
  }
}
