import { AppConfig } from '../core/AppConfig';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';

interface Opener {
  /** Whether who asked for the page is still in front. */
  isFocused: () => boolean;
  navigate: (name: string, params: object) => void;
}

/** Changes with the user and the shop: an open page then belongs to somebody else. */
export function getCampSessionKey() {
  const { unitId, shopId, userId } = stores.commonStore;
  return [unitId, shopId, userId].join('-');
}

/** Opens the page of the courses on running a shop, where seats are booked. */
export async function openCampBooking({ isFocused, navigate }: Opener) {
  if (!isFocused()) return;
  const stage = AppConfig.IS_PRODUCT_ENV ? 'prod' : 'test';
  const url = `${AppConfig.commonWebDocUrl}crm/${stage}/index.html`;
  const title = t('campCourse');
  navigate('WebScreen', { url, title, campSessionKey: getCampSessionKey() });
}
