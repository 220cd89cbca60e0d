import { Toast } from '../../components/popup/Toast';
import type { Json } from '../../core/Json';
import type { CustomerItem } from '../../customer/CustomerItem';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { PropsEntry } from '../props/PropsEntry';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';

interface Choice {
  store: BatchAddGoodsStore;
  navigation: ScreenProps['navigation'];
  key: string;
  title: string;
  /** Without it the value is for all goods of the batch. */
  uniqueID?: string;
}

/** Lets the user choose a property; cleared, the goods has that of the batch again. */
export function chooseProperty({ store, navigation, key, title, uniqueID }: Choice) {
  function take(value: Json, showValue: Json) {
    if (!value || Number(value) < 0) {
      store.delProps(key, uniqueID);
      return;
    }
    store
      .setProps(key, { propKey: key, value, showValue, uniqueID })
      .catch((error) => Toast.show(error.message));
  }

  if (key === 'orgSuppId') {
    navigation.navigate('CustomerSelection', {
      type: 'provider',
      itemSelectedHandler: (item?: CustomerItem) => take(item?.id, item?.name),
    });
  } else if (key === 'classId') {
    navigation.navigate('CategoryScreen', {
      mode: 2,
      itemSelectedHandler: ({ code, value }: { code: string; value: string }) =>
        take(Number(code), value),
    });
  } else {
    navigation.navigate('GoodsPropertyChooseScreen', {
      ...{ key, title },
      itemSelectedHandler: (entry: PropsEntry | null) => take(entry?.codeValue, entry?.codeName),
    });
  }
}
