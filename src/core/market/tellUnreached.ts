import { AppAlert } from '../../components/popup/AppAlert';
import { stores } from '../stores';

/**
 * Where the shop's server doesn't get through to a service, the user hears so before he types, uploads or pays anything
 * for it, and what he can do instead.
 */
export function tellUnreached(service: keyof typeof stores.commonStore.unreached) {
  const why = stores.commonStore.unreached[service];
  if (why) AppAlert.alert(why);
  return Boolean(why);
}
