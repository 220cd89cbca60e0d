import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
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
import { GoodsPicturesRow } from '../../goods/editor/images/GoodsPicturesRow';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PhotoTicketStore } from './PhotoTicketStore';
import { chooseSupplier, mayNameSuppliers } from './TicketSupplier';
import { TicketTotalRows } from './TicketTotalRows';

interface Params {
  /** "add" for a new ticket. */
  type?: string;
  id?: number;
}

/** A photographed ticket of up to nine pictures, new or to be changed. */
export const PhotosEditScreen = observer(function PhotosEditScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { type, id } = route.params;
  const [store] = useState(() => new PhotoTicketStore(type === 'add' ? undefined : id));
  const [isSaving, setSaving] = useState(false);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const { unread } = useReading(async () => store.load());

  useEffect(() => {
    return () => store.close();
  }, [store]);

  async function save() {
    endEditing();
    const { pictures } = store;
    if (!pictures.photos.length) return Toast.show(t('picCantBeNull'));
    if (!pictures.ensureGoodsImageUploadReady()) return;
    setSaving(true);
    try {
      await withLoading(() => store.save());
      Toast.show(t('saveSuccess'));
      navigation.goBack();
    } catch (error) {
      showError(error);
    } finally {
      setSaving(false);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('photoTicket')}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      {store.isReady ? null : unread}
      {store.isReady ? (
        <DuoContentSafeAreaView>
          <FormScroll>
            <RemarkView
              style={styles.group}
              value={store.rem}
              placeholder={t('inputRemarkText')}
              onChangeText={(text) => store.setRemark(text)}
            />
            <GoodsPicturesRow pictures={store.pictures} editable />
            <View style={styles.group}>
              {mayNameSuppliers() ? (
                <>
                  <FormEditorCell
                    title={t('provider')}
                    value={store.supp?.name}
                    placeholder={t('pleaseSelectProvider')}
                    onPress={() => chooseSupplier(navigation, (supp) => store.setSupplier(supp))}
                  />
                  <SeparatorLine />
                </>
              ) : null}
              {store.id ? <TicketTotalRows store={store} /> : null}
              <FormSwitchCell
                title={t('storage_complete')}
                value={store.flag}
                onValueChange={(isStored: boolean) => store.setStored(isStored)}
              />
            </View>
          </FormScroll>
          <FormFooter text={t('save')} disabled={isSaving} onClick={save} />
          <CustomKeyboardToolbar />
        </DuoContentSafeAreaView>
      ) : null}
    </Page>
  );
});

const styles = StyleSheet.create({
  group: { marginTop: 10 },
});
