import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { AppStorage } from '../core/AppStorage';
import { StorageKeys } from '../core/StorageKeys';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { PrintApi } from './PrintApi';
import {
  ConnectType,
  type PrintTemplate,
  type StoredTemplate,
  templateFrom,
} from './PrintTemplate';
import { SceneType } from './SceneType';

/** A template with what only the shop's list says of it. */
export interface ShopTemplate extends PrintTemplate {
  /** Who doesn't see it. */
  hideUsers: (number | string)[];
  templateName: string;
}

export interface TemplateSection {
  title: string;
  data: ShopTemplate[];
}

interface Load {
  generation: number;
  scope: string;
  promise: Promise<boolean>;
}

const AUTO_PRINT = StorageKeys.PRINT_STORAGE_P3_B_AUTO_P;
const TAKEN_OVER = 'p3PrintConfigMV';
const FORMER_AUTO_PRINT = 'directPrint';

/** Tells for whom templates were loaded: another user, shop or unit has others. */
export const getPrintTemplateScope = () =>
  [stores.commonStore.unitId, stores.commonStore.shopId, stores.userStore.user?.userId].join();

const toTemplate = (object: StoredTemplate): ShopTemplate => ({
  ...templateFrom(object),
  hideUsers: object.hideUsers ?? [],
  templateName: object.templateName ?? '',
});

/** The printers of the current shop with what they print. */
export class Print3TemplateManager {
  /** Unset until they were loaded in this shop. */
  templates?: ShopTemplate[] = undefined;
  templatesScope?: string = undefined;
  /** A saved bill is printed at once when there is one way to print it. */
  singleTpAutoPrint = false;

  private loadGeneration = 0;
  private resetGeneration = 0;
  private latestLoad?: Load = undefined;

  constructor() {
    makeAutoObservable<
      Print3TemplateManager,
      'loadGeneration' | 'resetGeneration' | 'latestLoad' | 'startLoad'
    >(this, {
      templates: observableRef,
      loadGeneration: false,
      resetGeneration: false,
      latestLoad: false,
      startLoad: false,
      loadTemplate: false,
    });
    reaction(getPrintTemplateScope, () => this.reset());
    this.mergeConfig();
  }

  private connectedBy = (connectTypeId: number) =>
    (this.templates ?? []).filter((template) => template.connectTypeId === connectTypeId);

  get localPrintTemplates() {
    return this.connectedBy(ConnectType.bluetooth);
  }

  get cloudBoxPrintTemplates() {
    return this.connectedBy(ConnectType.cloudBox);
  }

  get billPrintTemplate() {
    return this.templates?.filter(({ scene }) => scene === SceneType.bill);
  }

  get tagPrintTemplate() {
    return this.templates?.filter(({ scene }) => scene === SceneType.barcode);
  }

  private sectionsFor(...scenes: SceneType[]): TemplateSection[] {
    const userId = String(stores.commonStore.userId);
    const fitting = (templates: ShopTemplate[]) =>
      templates.filter(
        ({ scene, hideUsers }) =>
          scene && scenes.includes(scene) && !hideUsers.some((id) => String(id) === userId),
      );
    // Labels of parcels come from a printer beside the packer.
    const boxes = scenes.includes(SceneType.express) ? [] : this.cloudBoxPrintTemplates;
    return [
      { title: t('blePrint'), data: fitting(this.localPrintTemplates) },
      { title: t('cloudBoxPrint'), data: fitting(boxes) },
    ].filter(({ data }) => data.length);
  }

  get billPrintSections() {
    return this.sectionsFor(SceneType.bill);
  }

  get billAndBoxPrintSections() {
    return this.sectionsFor(SceneType.bill, SceneType.box);
  }

  get tagPrintSections() {
    return this.sectionsFor(SceneType.barcode);
  }

  get expressPrintSections() {
    return this.sectionsFor(SceneType.express);
  }

  /**
   * Gives true when the shop's templates are there. Who asked earlier hears what became of the newest
   * question for the same shop; false says that the shop was left.
   */
  loadTemplate(): Promise<boolean> {
    this.loadGeneration += 1;
    const generation = this.loadGeneration;
    const scope = getPrintTemplateScope();
    const promise = this.startLoad(generation, scope);
    this.latestLoad = { generation, scope, promise };
    return promise;
  }

  private async startLoad(generation: number, scope: string): Promise<boolean> {
    const resets = this.resetGeneration;
    const isHere = () => resets === this.resetGeneration && scope === getPrintTemplateScope();
    const isCurrent = () => generation === this.loadGeneration && isHere();
    const followNewest = () => {
      const newest = this.latestLoad;
      const isNewer = newest?.scope === scope && newest.generation > generation;
      return isHere() && isNewer ? newest.promise : false;
    };
    try {
      const objects = await PrintApi.fetchTemplates(stores.commonStore.shopId);
      if (!isCurrent()) return followNewest();
      runInAction(() => {
        this.templates = objects.map(toTemplate);
        this.templatesScope = scope;
      });
      return true;
    } catch (error) {
      if (isCurrent()) throw error;
      return followNewest();
    }
  }

  reset() {
    this.loadGeneration += 1;
    this.resetGeneration += 1;
    this.latestLoad = undefined;
    this.templatesScope = undefined;
    this.templates = undefined;
  }

  /** Whether the bill that was just saved is printed without a word. */
  async autoPrintBill(): Promise<boolean> {
    try {
      if (!(await AppStorage.load<boolean>({ key: AUTO_PRINT }))) return false;
      if (!this.templates) await this.loadTemplate();
      const sections = this.billPrintSections;
      return sections.length === 1 && sections[0].data.length === 1;
    } catch {
      return false;
    }
  }

  setSingleTpAutoPrint(flag: boolean) {
    this.singleTpAutoPrint = flag;
    return AppStorage.save({ key: AUTO_PRINT, data: flag });
  }

  /** The switch once had another name, and more than two positions. */
  async mergeConfig() {
    try {
      const version = await AppStorage.load<number>({ key: TAKEN_OVER }).catch(() => -1);
      if (version < 1) {
        const former = await AppStorage.load({ key: FORMER_AUTO_PRINT });
        await this.setSingleTpAutoPrint(former === 2);
        await AppStorage.save({ key: TAKEN_OVER, data: 1 });
      }
    } catch {
      // Nothing to take over, or the next start tries again.
    }
    const flag = await AppStorage.load<boolean>({ key: AUTO_PRINT }).catch(() => undefined);
    if (flag === undefined) return;
    runInAction(() => {
      this.singleTpAutoPrint = flag;
    });
  }
}
