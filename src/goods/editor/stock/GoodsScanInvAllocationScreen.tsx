import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../../components/form/endEditing';
import { FormFooter } from '../../../components/form/FormFooter';
import { HighlightText } from '../../../components/form/HighlightText';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import {
  GoodsScanInvAllocationStore,
  type InvAllocationParams,
} from './GoodsScanInvAllocationStore';
import { SkuNumberList } from './SkuNumberList';

/** Says of what colours and sizes the pieces on a supplier's bill are. */
export function GoodsScanInvAllocationScreen({
  navigation,
  route,
}: ScreenProps<InvAllocationParams>) {
  const [store] = useState(() => new GoodsScanInvAllocationStore(route.params));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  function confirm() {
    endEditing();
    try {
      store.confirm();
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('allocateStock')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <Progress store={store} />
        <SkuNumberList numbers={store.numbers} editable />
        <FormFooter title={t('confirm')} onPress={confirm} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
}

const Progress = observer(function Progress({ store }: { store: GoodsScanInvAllocationStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { total } = store;
  const num = store.numbers.sumOf();
  return (
    <View style={styles.header}>
      <HighlightText
        style={styles.text}
        text={t('allocatedOfTotal', { total, num })}
        keywords={[String(total), String(num)]}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    header: { height: 44, marginTop: 10, paddingHorizontal: 21, justifyContent: 'center' },
    text: texts(theme).value,
  });
}
