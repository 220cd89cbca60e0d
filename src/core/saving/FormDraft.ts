import { autorun, reaction } from 'mobx';
import { AppStorage } from '../AppStorage';
import { sessionName } from '../loading/captureSession';
import { AppLogger } from '../usage/AppLogger';

const DELAY_MS = 1000;

/** One after the other: what is written last must be the newest, also for whoever opens the next form. */
let writing: Promise<unknown> = Promise.resolve();

interface Form<Content> {
  /** What is typed; nothing while it isn't worth keeping. */
  read(): Content | undefined;
  /** Puts it back. */
  write(content: Content): unknown;
}

/**
 * What takes minutes to type outlives the application: it is there again until it is saved, or left on
 * purpose. The page hands it to `useUnsavedWork`, which opens and closes it.
 */
export class FormDraft<Content> {
  private stopKeeping?: () => void;
  private isClosed = false;
  private hasContent = false;

  private key = '';

  constructor(
    private readonly what: () => string,
    private readonly form: Form<Content>,
  ) {}

  /** Says whether something was there. */
  async open(): Promise<boolean> {
    const { form } = this;
    this.isClosed = false;
    this.key = `draft ${sessionName()} ${this.what()}`;
    await writing;
    const content = await AppStorage.load<Content>({ key: this.key }).catch(() => undefined);
    if (this.isClosed) return false;
    // Somebody may have begun to type meanwhile.
    const isWanted = content !== undefined && form.read() === undefined;
    if (isWanted) await form.write(content);
    if (!this.isClosed) this.stopKeeping = this.keepUpToDate();
    return isWanted;
  }

  /** What is typed now would come back. */
  isKept = () => Boolean(this.stopKeeping) && this.form.read() !== undefined;

  private keepUpToDate() {
    this.hasContent = this.form.read() !== undefined;
    const stop = autorun(() => this.keep(), { delay: DELAY_MS });
    // What has just been saved would come back as another one: that can't wait.
    const stopWatching = reaction(
      () => this.form.read() === undefined,
      () => this.keep(),
    );
    return () => {
      stop();
      stopWatching();
    };
  }

  /** `isDone` when it is saved or was left on purpose. */
  close(isDone: boolean) {
    this.isClosed = true;
    // A page that ended before its draft was there has nothing to add to it.
    if (!this.stopKeeping) return;
    this.stopKeeping();
    this.stopKeeping = undefined;
    if (isDone) this.put(undefined);
    else this.keep();
  }

  private keep() {
    const content = this.form.read();
    this.hasContent ||= content !== undefined;
    // What was put back may need a page that is still opening.
    if (this.hasContent) this.put(content);
  }

  private put(data?: Content) {
    const { key } = this;
    writing = writing
      .then(() =>
        data === undefined ? AppStorage.remove({ key }) : AppStorage.save({ key, data }),
      )
      .catch((error: Error) => AppLogger.logDefault(`草稿未能保存:${error.message}`));
  }
}
