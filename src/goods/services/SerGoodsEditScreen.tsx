import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsPicturesRow } from '../editor/images/GoodsPicturesRow';
import type { PropsEntry } from '../props/PropsEntry';
import { SerGoodsEditStore, type ServiceRow } from './SerGoodsEditStore';

/** A service of the shop: a new one, or one to change. */
export const SerGoodsEditScreen = observer(function SerGoodsEditScreen({
  navigation,
  route,
}: ScreenProps<{ goodsId?: number } | undefined>) {
  const [store] = useState(() => new SerGoodsEditStore(route.params?.goodsId));
  const isSaving = useRef(false);
  const hasChanges = () => store.hasChanges || store.pictures.docHasChanged;
  const leave = useUnsavedWork({ navigation, route, hasChanges });

  const { isReading, unread } = useReading(() => store.load());
  const isReady = !isReading && !unread;
  useEffect(() => () => store.pictures.disposeGoodsImageUploads(), [store]);

  async function save() {
    await endEditing();
    if (isSaving.current || !store.pictures.ensureGoodsImageUploadReady()) return;
    isSaving.current = true;
    try {
      await withLoading(() => store.save());
      store.pictures.load({});
      navigation.goBack();
      Toast.show(t('saveSuccess'));
    } catch (error) {
      showError(error);
    } finally {
      isSaving.current = false;
    }
  }

  const chooseClass = () =>
    navigation.navigate('GoodsPropertyChooseScreen', {
      key: 'servClass',
      title: t('servClass'),
      itemSelectedHandler: (chosen: PropsEntry | null) =>
        store.set('servClass', chosen?.codeValue ?? 0, chosen?.codeName ?? ''),
    });

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(store.type === 'add' ? 'addService' : 'editService')}
        navigationRightItem={isReady ? t('save') : undefined}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        {unread}
        {isReady ? (
          <FormScroll>
            {store.items.map(({ data }) => (
              <View key={data[0].key}>
                <SeparatorLine height={10} transparent />
                {data.map((row) => (
                  <EditRow key={row.key} store={store} row={row} onChoose={chooseClass} />
                ))}
              </View>
            ))}
          </FormScroll>
        ) : null}
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: SerGoodsEditStore;
  row: ServiceRow;
  onChoose: () => void;
}

const EditRow = observer(function EditRow({ store, row, onChoose }: RowProps) {
  const { title, key, editType, hint, characterLengthLimit, isPrice } = row;
  const shown = store.properties.get(key)?.showValue;
  const text = typeof shown === 'string' ? shown : '';
  const mayChange = store.mayChange(row);
  if (editType === 'image')
    return <GoodsPicturesRow pictures={store.pictures} editable={mayChange} />;
  if (editType === 'textarea') {
    return <RemarkView value={text} onChangeText={(remark) => store.set(key, remark)} />;
  }
  if (editType === 'switch') {
    return (
      <FormSwitchCell
        title={title}
        value={shown === true}
        onValueChange={(isOn) => store.set(key, Number(isOn), isOn)}
      />
    );
  }
  return (
    <FormEditorCell
      title={title}
      readOnly={!mayChange}
      required={key === 'name' && mayChange}
      type={isPrice ? 'money' : undefined}
      value={text}
      placeholder={editType === 'choose' ? t('pleaseSelect') : hint}
      maxLength={characterLengthLimit}
      onPress={editType === 'choose' ? onChoose : undefined}
      onValueChange={(value) => store.set(key, value)}
    />
  );
});
