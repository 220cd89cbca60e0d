import { runInAction } from 'mobx';
import { t } from '../../../core/texts/i18n';
import type { StaffItem } from '../../editor/StaffItem';
import type { SaleEditorSession } from './SaleEditorSession';

interface Choice {
  /** A sale may be shared by several salespeople. */
  isShared: boolean;
  /** From where the choice was opened. */
  source: string;
}

const idsOf = (staffs: readonly StaffItem[]) =>
  staffs
    .map(({ id }) => String(id))
    .sort()
    .join();

export function chooseStaff(editor: SaleEditorSession, choice: Choice) {
  const { store, navigation, staffStore } = editor;
  const { isShared, source } = choice;
  store.tracking.trackSaleFeatureOpen('salesperson', source);

  function take(staffs: StaffItem[]) {
    const former = idsOf(store.staffs);
    runInAction(() => {
      if (!isShared) [store.staff] = staffs;
      store.staffs = staffs;
    });
    if (idsOf(staffs) === former) return;
    store.tracking.trackSaleFeatureApply('salesperson', isShared ? 'average' : 'single');
  }

  if (isShared) {
    navigation.navigate('StaffsMultipleScreen', {
      selectHandler: take,
      store: staffStore,
      defaultStaffs: store.staffs.slice(),
    });
  } else {
    navigation.navigate('StaffSelectionScreen', {
      title: t('salesperson'),
      showStorage: !store.isOrder,
      selectHandler: (staff: StaffItem) => take([staff]),
    });
  }
}
