import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import { saveOnce } from '../editor/saveOnce';
import { settleDirectly } from '../paying/settle/settleDirectly';

interface Bill {
  store: CoreBillEditorStore;
  navigation: ScreenProps['navigation'];
  route: Pick<ScreenProps['route'], 'key' | 'name'>;
}

/**
 * Saves a bill that nobody pays for here, or not yet, and empties its editor. A lost answer is asked for
 * again. Gives nothing when the bill isn't saved; the user knows why.
 */
export function saveWithoutPayment({ store, navigation, route }: Bill) {
  const { billType, staffs } = store;
  const subtype = store.subtype();
  return saveOnce({ navigation, route: { ...route, params: {} }, store }, () =>
    settleDirectly({
      store,
      billType,
      billSubType: subtype,
      owners: staffs.slice(),
      onSaved: () => undefined,
    }),
  );
}
