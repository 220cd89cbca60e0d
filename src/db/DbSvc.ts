import { showError } from '../components/popup/showError';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { loadInBackground } from '../core/loading/loadAgain';
import { t } from '../core/texts/i18n';
import { cancelled } from '../net/cancelled';
import { databaseOwner } from '../platform/databaseOwner';
import { dbConfigure } from './dbConfigure';
import type { LocalDatabase } from './LocalDatabase';
import { ownDatabase } from './ownDatabase';

/** The open file of one unit and shop. Its owner writes nowhere else, whatever shop comes next. */
export interface LocalFile {
  source: LocalDatabase;
  name: string;
  unitId: number;
  shopId: number;
}

const LONGEST_PAUSE_MS = 60_000;

/**
 * The local database: the file of the current unit and shop. It has one connection, on which two
 * transactions at once would fail, so everything that writes goes through `write`.
 */
export class DbSvc {
  private static readonly instance = new DbSvc();

  static getInstance() {
    return DbSvc.instance;
  }

  private opened?: LocalFile;
  private isLost = false;
  /** Whose file was open last. */
  private lastShop = '';
  private reopenedAt = 0;
  private pauseMs = 0;
  private lastWrite: Promise<unknown> = Promise.resolve();

  private constructor() {
    databaseOwner.onWanted(() => this.letGo());
  }

  async init() {
    const { dbName: name, unitId, shopId } = dbConfigure;
    // Loaded when first needed: the login page does without.
    const { openDatabase, onFilesLost } = await import('./openDatabase');
    onFilesLost(() => this.openAnew());
    await this.afterWrites(async () => {
      if (this.opened?.name === name) return;
      await this.close();
      await ownDatabase();
      const source = await openDatabase(name);
      this.isLost = false;
      this.lastShop = `${unitId}-${shopId}`;
      this.opened = { name, unitId: Number(unitId), shopId: Number(shopId), source };
    });
  }

  /** Waits for the shop's file where the application has only just started. */
  async ready() {
    if (!this.opened || !this.isCurrent) await this.init();
  }

  /** The open file, as long as it is the current shop's. */
  get file(): LocalFile {
    if (this.isLost) throw new Error(t('serverRefused'));
    if (!this.opened || !this.isCurrent) throw cancelled();
    return this.opened;
  }

  private get isCurrent() {
    const { unitId, shopId } = dbConfigure;
    return this.opened?.unitId === Number(unitId) && this.opened.shopId === Number(shopId);
  }

  /** Whoever asks in the first moments after a start or in another shop gets his answer a little later. */
  async query(sql: string, values: unknown[]) {
    const { unitId, shopId } = dbConfigure;
    if (this.lastShop !== `${unitId}-${shopId}`) await this.ready().catch(() => undefined);
    return this.preDB.query(sql, values);
  }

  get preDB(): LocalDatabase {
    return this.file.source;
  }

  /** Runs the work as one transaction, after those before it. */
  write<Result>(work: (db: LocalDatabase) => Promise<Result>, file = this.file) {
    return this.afterWrites(() => {
      if (file !== this.file) throw cancelled();
      return file.source.transaction(work);
    });
  }

  private afterWrites<Result>(work: () => Promise<Result>) {
    const result = this.lastWrite.then(work);
    this.lastWrite = result.catch(() => undefined);
    return result;
  }

  private async close() {
    const last = this.opened;
    this.opened = undefined;
    await last?.source.close();
  }

  /** Brings what the file lacks, which may be everything. */
  refill: () => Promise<unknown> = async () => undefined;

  /** Until the file is open again, every question to it fails. */
  private openAnew() {
    if (!this.opened) return;
    this.opened = undefined;
    this.isLost = true;
    // What breaks each time would otherwise be opened and filled without a pause.
    const isLostAgain = Date.now() - this.reopenedAt < LONGEST_PAUSE_MS;
    this.pauseMs = isLostAgain ? Math.min(this.pauseMs * 2 + 500, LONGEST_PAUSE_MS) : 0;
    setTimeout(() => {
      this.reopenedAt = Date.now();
      loadInBackground(async () => {
        await this.init();
        await this.refill();
      });
    }, this.pauseMs);
  }

  /** Another tab of the browser takes the files; this one can take them back. */
  private async letGo() {
    const isInUse = this.isCurrent;
    EventBus.emit(EventTypes.SHOP_DATA_LEFT);
    const { closeFiles } = await import('./openDatabase');
    await this.afterWrites(async () => {
      await this.close();
      closeFiles();
    });
    databaseOwner.release();
    if (!isInUse) return;
    try {
      await this.init();
      EventBus.emit(EventTypes.SHOP_DATA_BACK);
    } catch (error) {
      showError(error);
    }
  }
}
