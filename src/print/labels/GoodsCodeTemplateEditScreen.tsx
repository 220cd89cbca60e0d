import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { BillType } from '../../bill/BillType';
import { useReading } from '../../components/list/useReading';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { listed } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { goodsCodeLabels } from '../labelTemplates';
import { PrintSettingStore } from '../PrintSettingStore';
import { TagPrintSettingState } from './TagPrintSettingState';
import { TemplateFields, TemplateHead } from './TemplateForm';

type Props = ScreenProps<{ id?: number; onSaved: () => void }>;

/** Makes or changes a template for labels of goods codes. */
export const GoodsCodeTemplateEditScreen = observer(function GoodsCodeTemplateEditScreen({
  navigation,
  route,
}: Props) {
  const { id, onSaved } = route.params;
  const [state] = useState(
    () => new TagPrintSettingState(new PrintSettingStore(BillType.TAG, goodsCodeLabels)),
  );
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => state.hasChanges });
  const { unread } = useReading(() => state.load(id));
  const { isLoaded } = state.settings;

  async function save() {
    if (!state.settings.setting.get('name')) {
      Toast.show(t('pleaseInputName'));
      return;
    }
    if (!state.hasPrintedField) {
      Toast.show(t('chooseLabelFields'));
      return;
    }
    try {
      await withLoading(async () => {
        await state.save();
        await loadInBackground(() => stores.commonStore.fetchGoodsCodeSetting());
      });
    } catch (error) {
      showError(error);
      return;
    }
    onSaved();
    navigation.goBack();
    const names = listed(state.fieldsWithoutRoom.map(({ title }) => t(title)));
    if (names) AppAlert.alert(t('saveSuccess'), t('labelHasNoRoom', { names }));
    else Toast.success(t('saveSuccess'));
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('goodsCodeLabels')}
        navigationRightItems={isLoaded ? [t('save')] : []}
        onRightItemsClickHandler={save}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        {isLoaded ? (
          <KeyboardAwareScrollView>
            <TemplateHead state={state} />
            <TemplateFields state={state} />
          </KeyboardAwareScrollView>
        ) : (
          unread
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
