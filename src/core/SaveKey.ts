import { ALREADY_SAVED } from '../net/alreadySaved';
import { findAnswer } from '../net/findAnswer';
import { isUnclear } from '../net/isUnclear';
import { KZError } from '../net/KZError';
import type { ServerResponse } from '../net/NetClient';
import { NetErrorType } from '../net/NetErrorType';
import { netStatus } from '../platform/netStatus';
import { EventBus } from './EventBus';
import { EventTypes } from './EventTypes';
import { t } from './i18n';
import { againLater } from './loadAgain';
import { newHashKey } from './newHashKey';
import { type OpenSave, openSaves } from './openSaves';

interface OwnSave extends OpenSave {
  readonly name?: string;
  /** A former attempt got no answer. */
  isInDoubt?: boolean;
  /** An earlier form has arrived, and made the record with this id. */
  hasArrived?: boolean;
  savedId?: number;
}

type Send<Reply> = (hashKey: string, savedId?: number) => Promise<Reply>;
type About = Pick<OpenSave, 'text' | 'step'>;

/** The page that sent a key last. */
const senders = new Map<string, SaveKey>();

function wasSaved({ text }: OpenSave, answer?: ServerResponse) {
  const what = [text, answer?.data?.billNo].filter(Boolean).join(' ');
  const message = [what, t('savedBefore')].filter(Boolean).join('\n');
  const details = { errorCode: ALREADY_SAVED, extErrorInfo: answer };
  return new KZError(NetErrorType.BusinessError, message, details);
}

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
   * `what` is saved, and for whom: "payment 7". Only a change of a known record needs no name, since it
   * comes to the same when it is done again. `onChanged` tells lists and pages, also when nobody knows
   * whether anything has changed.
   */
  constructor(
    private readonly what?: string | (() => string | undefined),
    private readonly onChanged?: () => void,
  ) {}

  /**
   * `send` gets the id of the record that an earlier form of this page has made. `text` says to whoever
   * comes back what was saved.
   */
  async save<Reply>(send: Send<Reply>, about: About = {}): Promise<Reply> {
    const own = await this.begin(about);
    const wasConnected = await netStatus.isConnected().catch(() => undefined);
    try {
      const reply = await send(own.hashKey, own.savedId);
      // With a code the server waits for something first, such as money that the shop has to pay in.
      if (!(reply as Partial<ServerResponse> | undefined)?.code) await this.finish(own);
      return reply;
    } catch (error) {
      const { type, errorCode, extErrorInfo } = error as KZError;
      if (errorCode === ALREADY_SAVED) {
        if (own.hasArrived) {
          await this.finish(own);
          throw wasSaved(own, extErrorInfo);
        }
        Object.assign(own, { hasArrived: true, savedId: extErrorInfo?.data?.val });
        return this.save(send, about);
      }
      const hasLeft = wasConnected !== false || type !== NetErrorType.NotInternet;
      if (type && !(hasLeft && isUnclear(error as KZError))) {
        if (!own.isInDoubt) await this.forget(own);
        throw error;
      }
      own.isInDoubt = true;
      EventBus.emit(EventTypes.SAVE_UNCLEAR, true);
      // Now they would only fail as well: they read again with the network, or when the user goes on.
      againLater(async () => this.onChanged?.());
      if (type && type !== NetErrorType.cancelRequest) (error as Error).message = t('saveUnclear');
      throw error;
    }
  }

  /** For a page that opens: who lost the answer last time hears now that all is saved. */
  async checkFormer() {
    const { name } = this;
    const open = name && (await openSaves.find(name));
    if (!open || senders.get(open.hashKey) === this) return;
    // Without an answer it is asked again with the next save.
    await this.refuseIfSaved({ ...open, name }, await findAnswer(open).catch(() => undefined));
  }

  /** Whether what had to wait is saved meanwhile. */
  async hasArrived(): Promise<boolean> {
    const { own } = this;
    const answer = own && (await findAnswer(own).catch(() => undefined));
    if (answer) await this.finish(own);
    return Boolean(answer);
  }

  /** The page goes on with a draft: what was sent of it is its own. */
  async resume() {
    const open = this.name && (await openSaves.find(this.name));
    if (open) senders.set(open.hashKey, this);
  }

  /** What comes next is something else, whatever became of the last one. */
  async done() {
    if (this.own) await this.forget(this.own);
  }

  /** This page has sent something, and isn't done with it. */
  get isOpen() {
    return Boolean(this.own);
  }

  private get name() {
    const what = typeof this.what === 'function' ? this.what() : this.what;
    return what && openSaves.nameOf(what);
  }

  private async begin(about: About): Promise<OwnSave> {
    const { name, own } = this;
    const isSame = own?.name === name && own?.step === about.step;
    if (own && isSame && senders.get(own.hashKey) === this) {
      // Which of the two forms has arrived, nobody knows.
      if (name && own.text !== about.text) await openSaves.keep(name, { ...own, text: undefined });
      return own;
    }
    if (!name) return this.take({ hashKey: newHashKey() });
    const { isFormer, ...open } = await openSaves.take(name, about);
    const isElsewhere = isFormer && !about.step && senders.get(open.hashKey) !== this;
    if (isElsewhere) await this.refuseIfSaved({ ...open, name }, await findAnswer(open));
    // Neither another visit's record nor a step can be changed from here.
    const hasArrived = isElsewhere || Boolean(about.step);
    return this.take({ ...open, name, isInDoubt: isFormer, hasArrived });
  }

  private take(save: OwnSave) {
    senders.set(save.hashKey, this);
    this.own = save;
    return save;
  }

  private async refuseIfSaved(former: OwnSave, answer?: ServerResponse) {
    if (!answer) return;
    await this.finish(former);
    throw wasSaved(former, answer);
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
