import { ALREADY_SAVED, hasEnded } from '../../net/alreadySaved';
import { findAnswer } from '../../net/findAnswer';
import { PLAIN_REFUSAL } from '../../net/isRefusal';
import { isUnclear } from '../../net/isUnclear';
import { KZError, type Refused } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import type { SavedRecord } from '../../net/SavedRecordSvc';
import { netStatus } from '../../platform/netStatus';
import { EventBus } from '../events/EventBus';
import { EventTypes } from '../events/EventTypes';
import { sessionName } from '../loading/captureSession';
import { againLater } from '../loading/loadAgain';
import { t } from '../texts/i18n';
import { newHashKey } from './newHashKey';
import { type OpenSave, openSaves } from './openSaves';

interface OwnSave extends OpenSave {
  /** Where the device keeps it. */
  readonly name?: string;
  readonly form?: string;
  /** Who sent it, and where: a store may outlive both. */
  readonly session?: string;
  /** A former attempt got no answer. */
  isInDoubt?: boolean;
  /** Another visit sent it first, and the server can't tell what became of it: its answer may be the old one. */
  mayBeFormer?: boolean;
  /** An earlier form has arrived, and made the record with this id. */
  hasArrived?: boolean;
  savedId?: number;
}

type Send<Reply> = (hashKey: string, savedId?: number) => Promise<Reply>;

interface About extends Pick<OpenSave, 'text' | 'step'> {
  /** Which of several things that a page can do. */
  form?: string;
}

/** The page that sent a key last. */
const senders = new Map<string, SaveKey>();

const named = ({ text }: OpenSave, answer?: Refused) =>
  [text, answer?.data?.billNo].filter(Boolean).join(' ');

/** What became of a save that is there after all. */
export function fateText({ isEnded, isChanged }: Partial<SavedRecord> = {}) {
  if (isEnded) return t('savedAndTakenBack');
  return t(isChanged ? 'savedAndChanged' : 'savedBefore');
}

/** What was changed after the lost answer can't go over what is there: the user hears of both. */
function staysAsSaved(save: OpenSave, refusal: Error) {
  refusal.message = [named(save), t('savedNotCorrected'), refusal.message]
    .filter(Boolean)
    .join('\n');
  return refusal;
}

/** Whoever hears of a lost answer also hears what it means for his save. */
function asUnclear(error: KZError) {
  const isTold = isUnclear(error) && error.type !== NetErrorType.cancelRequest;
  if (isTold) error.message = t('saveUnclear');
  return error;
}

const tellUnclear = (error: KZError) => Promise.reject(asUnclear(error));

/**
 * Saves something once, whatever becomes of the answer. The server does a key only once, and the device
 * keeps it until the fate of the save is known, for this page and for whoever comes back later.
 *
 * Within a page, what was changed after a lost answer goes over the record that is there. On another
 * visit it may be another one: the user hears once what was saved, and the next save is a new one.
 */
export class SaveKey {
  private own?: OwnSave;

  /**
   * `what` is saved, and for whom: "payment 7". No name is needed where doing it again comes to the
   * same: a known record is changed, or the server refuses a second one that is called like it.
   * `onChanged` tells lists and pages, also when nobody knows whether anything has changed.
   */
  constructor(
    private readonly what?: string | (() => string | undefined),
    private readonly onChanged?: () => void,
    /** Of what `isUnique` there is never another one, so nobody is told how to save it. */
    private readonly options: { isUnique?: boolean } = {},
  ) {}

  /**
   * `send` gets the id of the record that an earlier form of this page has made. `text` says to whoever
   * comes back what was saved.
   */
  async save<Reply>(send: Send<Reply>, about: About = {}): Promise<Reply> {
    const own = await this.begin(about);
    const wasConnected = await netStatus.isConnected().catch(() => undefined);
    let reply: Reply;
    try {
      reply = await send(own.hashKey, own.savedId);
    } catch (error) {
      const { type, errorCode, extErrorInfo } = error as KZError;
      // What somebody else has made of it since isn't replaced unseen.
      const isSeenTo = own.name && extErrorInfo?.data?.isChanged;
      if (errorCode === ALREADY_SAVED && !own.hasArrived && !isSeenTo) {
        Object.assign(own, { hasArrived: true, savedId: extErrorInfo?.data?.val });
        return this.save(send, about);
      }
      if (errorCode === ALREADY_SAVED || hasEnded(error as KZError)) {
        await this.finish(own);
        const isOwn = errorCode === ALREADY_SAVED || extErrorInfo?.data?.isSaved;
        throw isOwn ? this.wasSaved(own, extErrorInfo) : error;
      }
      const hasLeft = wasConnected !== false || type !== NetErrorType.NotInternet;
      if (type && !(hasLeft && isUnclear(error as KZError))) {
        if (!own.isInDoubt) await this.forget(own);
        throw own.savedId && errorCode === PLAIN_REFUSAL
          ? staysAsSaved(own, error as Error)
          : error;
      }
      // Which of two texts arrives, nobody knows.
      if (own.text !== about.text) own.text = undefined;
      own.isInDoubt = true;
      EventBus.emit(EventTypes.SAVE_UNCLEAR, true);
      // Now they would only fail as well: they read again with the network, or when the user goes on.
      againLater(async () => this.onChanged?.());
      throw asUnclear(error as KZError);
    }
    const answer = reply as Refused | undefined;
    // With a code the server waits for something first, such as money that the shop has to pay in.
    if (!answer?.code) await this.finish(own);
    // Of the two there is one now, whichever that is.
    if (own.mayBeFormer) throw this.wasSaved(own, answer);
    return reply;
  }

  /** What can't be changed afterwards, such as an operation on many goods: another form is another save. */
  saveForm<Form extends object, Reply>(
    form: Form,
    send: (form: Form & { hashKey: string }) => Promise<Reply>,
  ): Promise<Reply> {
    return this.save((hashKey) => send({ ...form, hashKey }), { form: JSON.stringify(form) });
  }

  /** A save of this page got no answer: the next one goes over it. */
  get isInDoubt() {
    return Boolean(this.own?.isInDoubt);
  }

  /** For a page that opens: who lost the answer last time hears now that all is saved. */
  async checkFormer() {
    const open = this.own ? undefined : await this.findOpen();
    const answer = open && (await this.askAbout(open));
    if (answer) throw this.wasSaved(open, answer);
  }

  /**
   * The answer that nobody heard, if all is there after all; otherwise the next save asks again. Where something else is
   * saved in its place, `isNeeded` rejects as long as nobody can be asked.
   */
  async lostAnswer(isNeeded = false): Promise<Refused | undefined> {
    const open = await this.findOpen();
    const answer = open && (await this.askAbout(open, isNeeded));
    return answer?.data.isEnded ? undefined : answer;
  }

  private wasSaved(save: OpenSave, answer?: Refused) {
    const isEnded = answer?.data?.isEnded;
    const canRepeat = !isEnded && !this.options.isUnique && !save.step;
    const message = [named(save, answer), fateText(answer?.data), canRepeat && t('saveAnother')];
    return new KZError(NetErrorType.BusinessError, message.filter(Boolean).join('\n'), {
      errorCode: isEnded ? PLAIN_REFUSAL : ALREADY_SAVED,
      extErrorInfo: answer,
    });
  }

  private async askAbout(open: OwnSave, isNeeded = false) {
    const unread = (error: KZError) => (isNeeded ? tellUnclear(error) : undefined);
    const answer = (await findAnswer(open).catch(unread)) ?? undefined;
    if (answer) await this.finish(open);
    return answer;
  }

  /** The page goes on with a draft: what was sent of it is its own. Says whether anything was. */
  async resume(): Promise<boolean> {
    const open = await this.findOpen();
    if (open) senders.set(open.hashKey, this);
    return Boolean(open);
  }

  /** What comes next is something else, whatever became of the last one. */
  async done() {
    const open = await this.findOpen();
    if (open) await this.forget(open);
  }

  private get name() {
    const what = typeof this.what === 'function' ? this.what() : this.what;
    return what && openSaves.nameOf(what);
  }

  private async findOpen(): Promise<OwnSave | undefined> {
    const { own, name } = this;
    if (own || !name) return own;
    const open = await openSaves.find(name);
    return open && { ...open, name };
  }

  private async begin(about: About): Promise<OwnSave> {
    const { own } = this;
    const name = this.name && [this.name, about.form].filter(Boolean).join(' ');
    // The page can have gone on to another customer.
    const isSameThing = !own?.name || !name || own.name === name;
    const isOwn = isSameThing && own?.form === about.form && own?.session === sessionName();
    if (own && isOwn && senders.get(own.hashKey) === this) {
      // Which of the two texts has arrived, nobody knows.
      if (own.name && own.text !== about.text) {
        await openSaves.keep(own.name, { ...own, text: undefined });
      }
      return own;
    }
    if (!name) return this.take({ hashKey: newHashKey(), form: about.form });
    const { isFormer, ...open } = await openSaves.take(name, about);
    const isElsewhere = isFormer && !about.step && senders.get(open.hashKey) !== this;
    const answer = isElsewhere && (await findAnswer(open).catch(tellUnclear));
    if (answer) {
      await this.finish({ ...open, name });
      throw this.wasSaved(open, answer);
    }
    // Neither another visit's record nor a step can be changed from here.
    const hasArrived = isElsewhere || Boolean(about.step);
    const fate = { isInDoubt: isFormer, mayBeFormer: answer === null, hasArrived };
    return this.take({ ...open, ...fate, name, form: about.form });
  }

  private take(save: OwnSave) {
    senders.set(save.hashKey, this);
    this.own = { ...save, session: sessionName() };
    return this.own;
  }

  private async finish(save: OwnSave) {
    await this.forget(save);
    EventBus.emit(EventTypes.SAVE_UNCLEAR, false);
    this.onChanged?.();
  }

  private async forget({ name, hashKey }: OwnSave) {
    if (this.own?.hashKey === hashKey) this.own = undefined;
    // The page that sent it may be open beneath, and goes on with it.
    if (senders.get(hashKey) === this) senders.delete(hashKey);
    if (name) await openSaves.settle(name, hashKey);
  }
}
