import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../../components/form/FormSwitchCell';
import { showError } from '../../../components/popup/showError';
import { t } from '../../../core/texts/i18n';
import { BottomSheetPage } from '../../../goods/batchAdd/BottomSheetPage';
import { shownProps } from '../../../goods/batchAdd/batchAddProps';
import { chooseProperty } from '../../../goods/batchAdd/chooseProperty';
import { extraPropsKeys, StorageType, spuProps } from '../../../goods/editor/ScanStorageTypes';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from '../ScanStorageStoreV2';
import type { ScanStyle } from '../ScanStyle';
import { SUPPLIER_PROPS } from '../supplierProps';

interface Params {
  store: ScanStorageStoreV2;
  /** Without it the properties are those of all goods of the bill. */
  style?: ScanStyle;
}

const KEYS: string[] = [...extraPropsKeys, ...spuProps];

/** What new goods are beside their name: class, brand, season and so on. */
export const ScanStorageEditPropsScreen = observer(function ScanStorageEditPropsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { store, style } = route.params;
  const own = (key: string) => (style ? store.propertyOf(style, key) : store.commonSpuDto.get(key));

  const concerned = style ? [style] : store.styles;

  async function set(key: string, value?: number | string, showValue?: string) {
    await store.updateProps(style, key, value ? { value, showValue } : undefined);
  }

  return (
    <BottomSheetPage
      title={t(style ? 'Edit attributes' : 'commonAttributes')}
      navigation={navigation}
    >
      {(store.storageType === StorageType.SCAN ? SUPPLIER_PROPS : []).map((taken) => (
        <FormSwitchCell
          key={taken.key}
          title={t('scanTakeProp', { name: t(taken.title) })}
          value={concerned.every(({ id }) => store.supplierProps.get(id)?.includes(taken.key))}
          onValueChange={(isOn) =>
            store.edits.updateSupplierProp(taken, isOn, style).catch(showError)
          }
        />
      ))}
      {shownProps()
        .filter(({ key }) => KEYS.includes(key))
        .map(({ key, title }) => (
          <FormEditorCell
            key={key}
            title={t(title)}
            placeholder={t('notSet')}
            value={own(key)?.showValue}
            onPress={() =>
              chooseProperty({
                navigation,
                key,
                title: t(title),
                onChoose: (value, showValue) => set(key, value, showValue).catch(showError),
              })
            }
          />
        ))}
    </BottomSheetPage>
  );
});
