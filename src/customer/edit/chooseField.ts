import { ActionSheet } from '../../components/popup/ActionSheet';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerItem } from '../CustomerItem';
import type { CustomerEditStore } from './CustomerEditStore';
import type { FormItem } from './editorItems';

const MOST_IN_SHEET = 6;

type Navigation = ScreenProps['navigation'];

function chooseReferrer(item: FormItem, store: CustomerEditStore, navigation: Navigation) {
  navigation.push('CustomerSelection', {
    type: 'customer',
    hideAdd: true,
    itemSelectedHandler: (customer?: CustomerItem) => {
      if (!customer) store.setField(item, '', '0');
      else if (customer.id === store.custId) AppAlert.alert('', t('referrerCannotBeSelf'));
      else store.setField(item, customer.name, customer.id);
    },
  });
}

/** Offers what a field of the form can be. */
export async function chooseField(
  item: FormItem,
  store: CustomerEditStore,
  navigation: Navigation,
) {
  if (item.valueType === 'customer') return chooseReferrer(item, store, navigation);
  try {
    const title = t(item.choiceHint ?? item.title);
    const options = await store.optionsOf(item);
    if (!navigation.isFocused()) return;
    const onSelected = (index: number) => store.typeField(item, index);
    if (options.length > MOST_IN_SHEET) {
      navigation.push('CustomerPropsSelectionScreen', { title, options, onSelected });
    } else ActionSheet.showActionSheetWithOptions({ title, options }, onSelected);
  } catch (error) {
    showError(error);
  }
}
