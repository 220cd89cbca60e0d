import { captureSession } from '../core/loading/captureSession';
import { newestHeard, noteHeard } from './heardMessages';
import { MESSAGE_CENTRE_TAGS, messageApi } from './messageApi';
import { MOST_COUNTED, showBanners } from './showBanner';

/** What came while the device was away is one banner with its number. */
export async function tellMissed() {
  const isSameSession = captureSession();
  const asked = { tagOneIn: MESSAGE_CENTRE_TAGS.join(), pageNo: 1, pageSize: MOST_COUNTED };
  const { rows = [] } = (await messageApi.fetchMessageList(asked)).data;
  if (!isSameSession()) return;
  const known = await newestHeard();
  if (!isSameSession()) return;
  // Who is new on the device has missed nothing here.
  if (known === undefined) return noteHeard(rows.map(({ id }) => id));
  // What was heard last needn't be in the list: it can be a suggestion, or newer than the answer.
  showBanners(rows.filter(({ id, unread }) => unread && id > known));
}
