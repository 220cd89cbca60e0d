import type { KZMessageType } from './KZMessageType';
import type { Message, MessageBody } from './messageApi';

/** A message to read, or a word to the application itself. */
interface PushBody extends MessageBody {
  title?: string;
  text?: string;
  /** The setting that has changed. */
  code?: string;
  /** The table that has changed, and whether it is to be read anew. */
  val?: string;
  clearFlag?: number;
  /** Of the account's newest session. */
  data?: { newSessionId: string; newLoginTime: string };
}

/** What the server pushes, as far as the application reads it. */
export interface PushMessage {
  msgBean?: {
    /** Of something to read. */
    id?: number;
    bizType?: string | number;
    body?: PushBody;
    /** What the page of a message needs. */
    apnsCustomMsg?: Pick<Message, 'proDate' | 'staffId' | 'token' | 'linkUrl' | 'isMkt' | 'umKey'>;
  };
  body?: PushBody;
  metas?: { tagOne?: string };
  /** The user or the device that is meant. */
  to?: { guid?: string | number };
}

/** Figures that follow a busy business are read again at once, then so often. */
export const BETWEEN_UPDATES_MS = 10_000;

/** Under which the server keeps what the operations assistant suggests. */
export const SUGGESTION = '5000';

type Kind = KZMessageType | typeof SUGGESTION;

/** Called with the messages of its kind, the oldest first. */
type Observer = (messages: PushMessage[]) => unknown;

interface Handle {
  observer: Observer;
  kind: Kind;
}

const handles = new Set<Handle>();

/** Hands the server's messages to whoever watches their kind. */
export const pushMessageCenter = {
  addObserver(observer: Observer, kind: Kind): Handle {
    const handle = { observer, kind };
    handles.add(handle);
    return handle;
  },

  removeObserver(handle: Handle) {
    handles.delete(handle);
  },

  handleMessage(message: PushMessage) {
    for (const { observer, kind } of handles) {
      if (kind === message.msgBean?.bizType) observer([message]);
    }
  },
};
