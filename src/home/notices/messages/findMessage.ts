import { canAlertByType } from '../../../components/reminder/alertRules';
import { AppConfig } from '../../../core/AppConfig';
import { AppStorage } from '../../../core/AppStorage';
import { operation, type Rows } from '../../../net/operation';
import { type HomeMessage, MessageType } from './HomeMessage';

const LAST_QUESTION = 'lastFetchTimeKey';
const HOUR_MS = 3_600_000;

const popupMsg = operation<Rows<Record<string, unknown>>>('vx-rofa-msg-popupMsg');

/** Once an hour is enough. A time in the future was written under a wrong clock. */
async function ifCanFetch() {
  if (!AppConfig.IS_PRODUCT_ENV) return true;
  const now = Date.now();
  const last = await AppStorage.load<number>({ key: LAST_QUESTION }).catch(() => 0);
  if (last <= now && last + HOUR_MS >= now) return false;
  await AppStorage.save({ key: LAST_QUESTION, data: now });
  return true;
}

const parsed = (value: unknown) => (typeof value === 'string' ? JSON.parse(value || '{}') : value);

const kinds = new Set<unknown>(Object.values(MessageType));

/** A message that can't be read is none, and neither is one of a kind that a later version shows. */
function messageOf(row: Record<string, unknown>): HomeMessage[] {
  if (!kinds.has(row.msgType)) return [];
  try {
    const content = { msg: parsed(row.msg) ?? {}, alertRules: parsed(row.alertRules) ?? {} };
    return [{ ...(row as unknown as HomeMessage), ...content }];
  } catch {
    return [];
  }
}

/** The message that the user should see now. Nobody was asked when it is `undefined`, and there is none for `null`. */
export async function findMessage(): Promise<HomeMessage | null | undefined> {
  if (!(await ifCanFetch())) return undefined;
  const { data } = await popupMsg();
  for (const message of (data?.rows ?? []).flatMap(messageOf)) {
    if (await canAlertByType(message.msgType, message.id, message.alertRules)) return message;
  }
  return null;
}
