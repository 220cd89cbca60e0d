import { saveOnce } from '../bill/editor/saveOnce';
import { leaveSettledBill } from '../bill/paying/leaveSettledBill';
import { settleDirectly } from '../bill/paying/settle/settleDirectly';
import { Toast } from '../components/popup/Toast';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { seesCosts } from '../core/rights/seesCosts';
import { t } from '../core/texts/i18n';
import type { ScreenProps } from '../navigation/ScreenProps';
import { mayPaySupplier } from './mayPaySupplier';
import type { PurchaseEditorStore } from './PurchaseEditorStore';

interface Bill {
  store: PurchaseEditorStore;
  navigation: ScreenProps['navigation'];
  route: Pick<ScreenProps['route'], 'key' | 'name'>;
  onBack?: () => void;
  successBackScreen?: string;
}

/** Without prices there is nothing to pay, nor where each supplier gets a bill of his own. */
export const isPaidHere = (store: PurchaseEditorStore) =>
  // How a saved bill was paid stands on the page where it is paid.
  seesCosts() && !store.matchesSuppliers && (store.type === 'edit' || mayPaySupplier(store));

/** Saves a purchase that isn't paid here, and leads on to its success page. */
export async function saveUnpaid({ store, navigation, route, onBack, successBackScreen }: Bill) {
  const { billType: type, isOrder, staffs } = store;
  const subtype = store.subtype();
  // Nothing is paid now, so somebody must be owed. Who may not see suppliers leaves it to others to say who.
  const mayChoose = store.isWr || PermissionSvc.hasGeneralPermission(Generals.provider);
  if (!store.customer && !store.matchesSuppliers && mayChoose) {
    Toast.show(t('pleaseSelProviderFirst'));
    return;
  }
  const params = { type, subtype, isOrder, onBack, successBackScreen };
  const page = { navigation, route: { ...route, params } };
  const saved = await saveOnce({ ...page, store }, () =>
    settleDirectly({
      store,
      billType: type,
      billSubType: subtype,
      owners: staffs.slice(),
      onSaved: () => undefined,
    }),
  );
  if (saved) await leaveSettledBill(saved.answer, page, saved.mayMoveOn);
}
