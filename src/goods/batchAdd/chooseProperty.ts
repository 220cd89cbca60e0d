import type { CustomerItem } from '../../customer/CustomerItem';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { PropsEntry } from '../props/PropsEntry';

interface Choice {
  navigation: ScreenProps['navigation'];
  key: string;
  title: string;
  /** Without a value the property was cleared. */
  onChoose(value?: number | string, showValue?: string): void;
}

/** Lets the user choose a property of new goods. */
export function chooseProperty({ navigation, key, title, onChoose }: Choice) {
  const take = (value?: number | string, showValue?: string) =>
    !value || Number(value) < 0 ? onChoose() : onChoose(value, showValue);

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
      key,
      title,
      itemSelectedHandler: (entry: PropsEntry | null) => take(entry?.codeValue, entry?.codeName),
    });
  }
}
