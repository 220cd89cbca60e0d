import { fetch } from 'expo/fetch';
import { i18n, t } from '../../core/texts/i18n';
import { operation } from '../../net/operation';
import { readEvents } from '../../platform/eventStream';
import { connParams, toQuery } from '../assistant/assistantConnection';

export type ConfigPropType =
  'style' | 'goods' | 'customers' | 'minAge' | 'maxAge' | 'minPrice' | 'maxPrice' | 'tone' | 'rem';

/** What the shop says about itself. */
export type IConfig = Partial<Record<ConfigPropType, string>>;

export interface TextQuestion {
  /** Of `PromptKind`; nothing for a question of the user's own. */
  kind?: string;
  question: string;
  /** What was said before, the oldest first. */
  messages: { role: 'user' | 'assistant'; content: string }[];
  config: IConfig;
}

const WRITE_TEXT = 'vx-rofa-ai-shop-writeText';

/**
 * The text comes in pieces until the service says "done", also on a line that stays open; whatever
 * else ends it has cut it off.
 */
const readText = (stream: ReadableStream<Uint8Array>, onPiece: (text: string) => void) =>
  new Promise<void>((resolve, reject) => {
    const fail = (reason: string) => reject(new Error(reason));
    const breakOff = () => fail(t('aiTextBroken'));
    let hasText = false;
    readEvents(stream, ({ name, data }) => {
      const event = data.startsWith('{') ? JSON.parse(data) : {};
      if (name === 'error') fail(event.message || t('aiTextBroken'));
      else if (name === 'done') hasText ? resolve() : fail(t('serverRefused'));
      else if (event.text) {
        hasText = true;
        onPiece(event.text);
      }
    }).then(breakOff, breakOff);
  });

const saveSelfConfig = operation('vx-rofa-ai-shop-saveSelfConfig');

export const AiTextApi = {
  selfConfig: operation<IConfig>('vx-rofa-ai-shop-getSelfConfig'),

  saveSelfConfig: (config: IConfig) => saveSelfConfig({ jsonParam: { ...config } }),

  /** Has a text written. A server without a text service says so in the usual form. */
  async writeText(
    question: TextQuestion,
    onPiece: (text: string) => void,
    signal: AbortSignal,
  ): Promise<void> {
    const { baseUrl, sessionId } = connParams();
    const answer = await fetch(`${baseUrl.replace(/\/+$/, '')}/api.do`, {
      method: 'POST',
      headers: {
        Accept: 'text/event-stream',
        'Content-Type': 'application/x-www-form-urlencoded',
      },
      body: toQuery({
        apiKey: WRITE_TEXT,
        sessionId,
        language: i18n.locale,
        jsonParam: JSON.stringify(question),
      }),
      signal,
    }).catch(() => {
      throw new Error(t('notConnected'));
    });
    if (!answer.ok) throw new Error(`${t('serverFailed')}(${answer.status})`);
    const isStream = answer.headers.get('content-type')?.includes('event-stream');
    if (isStream && answer.body) return readText(answer.body, onPiece);
    // What stands between here and the server answers with pages of its own.
    const { msg } = await answer.json().catch(() => ({}));
    throw new Error(msg || t('serverRefused'));
  },
};
