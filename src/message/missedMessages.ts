import { AppStorage } from '../core/AppStorage';
import { captureSession } from '../core/loading/captureSession';
import { stores } from '../core/stores';
import { MESSAGE_CENTRE_TAGS, messageApi } from './messageApi';
import { MOST_COUNTED, showBanners } from './showBanner';

const storageKey = () => {
  const { unitId, userId } = stores.commonStore;
  return `newestMessage-${unitId}-${userId}`;
};

/** The device has heard of it, so it is nothing new at the next start. */
export const noteHeard = (id: number) => AppStorage.save({ key: storageKey(), data: id });

/** What came while the device was away is one banner with its number. */
export async function tellMissed() {
  const isSameSession = captureSession();
  const key = storageKey();
  const asked = { tagOneIn: MESSAGE_CENTRE_TAGS.join(), pageNo: 1, pageSize: MOST_COUNTED };
  const { rows = [] } = (await messageApi.fetchMessageList(asked)).data;
  const known = await AppStorage.load<number>({ key }).catch(() => undefined);
  if (!isSameSession()) return;
  await noteHeard(Math.max(known ?? 0, ...rows.map(({ id }) => id)));
  // Who is new on the device has missed nothing here.
  if (known === undefined) return;
  // What was heard last needn't be in the list: it can be a suggestion, or newer than the answer.
  const missed = rows.filter(({ id, unread }) => unread && id > known);
  showBanners(missed);
}
