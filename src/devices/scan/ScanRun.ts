import { makeObservable, observable, runInAction } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import type { ScanTask } from '../../components/scan/ScanAdaptor';
import { t } from '../../core/texts/i18n';
import type { Box, SeenCode } from '../../platform/CodeCameraProps';
import { chosenCode } from './chosenCode';

/** A label that lies before the camera all the time is one piece. */
const PAUSE_MS = 1000;

/** Hands the codes of one scan on, one after the other, until the scan is over. */
export class ScanRun {
  /** Why a code came to nothing. The camera waits until the user has read it. */
  problem = '';
  private isBusy = false;
  private isOver = false;
  private isLeft = false;
  private seesAgainAt = 0;
  /** The codes that were handed on and still lie there, with when they were last seen. */
  private readonly taken = new Map<string, number>();
  private last: Promise<unknown> = Promise.resolve();

  constructor(private readonly adaptor: ScanTask) {
    makeObservable(this, { problem: observable });
  }

  /** What is before the camera. While a code is handed on, nothing that it sees counts. */
  see(codes: readonly SeenCode[], frame?: Box) {
    const now = performance.now();
    for (const [code, seenAt] of this.taken) {
      if (codes.some(({ value }) => value === code)) this.taken.set(code, now);
      else if (now - seenAt >= PAUSE_MS) this.taken.delete(code);
    }
    if (this.isBusy || this.problem || now < this.seesAgainAt) return;
    const wanted = codes.filter(({ value }) => !this.adaptor.ignores(value));
    const code = chosenCode(wanted, frame);
    if (!code || this.taken.has(code.value)) return;
    this.taken.set(code.value, now);
    this.take(async () => code.value).then(() => {
      this.seesAgainAt = performance.now() + PAUSE_MS;
    });
  }

  /** A code that somebody scanned or typed waits for its turn: none is lost. */
  read(code: string) {
    return this.take(async () => code);
  }

  /** A code that has yet to be found, as in a picture; `undefined` if the user gives up. */
  take(find: () => Promise<string | undefined>) {
    this.isBusy = true;
    this.last = this.last.then(() => this.handOn(find));
    return this.last;
  }

  goOn() {
    this.setProblem('');
  }

  /** The page closes. What is still waiting is handed on all the same. */
  leave() {
    this.isLeft = true;
  }

  private async handOn(find: () => Promise<string | undefined>) {
    if (this.isOver) return;
    this.isBusy = true;
    try {
      const found = await find();
      const code = this.adaptor.preserveRawValue ? found : found?.trim();
      if (code === '') this.setProblem(t('failOfScanCode'));
      else if (code) {
        this.isOver = !(await this.adaptor.parse(code));
        if (!this.isLeft) this.goOn();
      }
    } catch (error) {
      this.setProblem((error as Error)?.message || t('scanResultFailed'));
    }
    this.isBusy = false;
  }

  private setProblem(problem: string) {
    if (this.isLeft) return AppAlert.alert(problem);
    runInAction(() => {
      this.problem = problem;
    });
  }
}
