import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { AccountIconTypeForChanId } from '../../bill/paying/accounts/AccountIconTypeForChanId';
import { AccountIcon } from '../../components/icons/AccountIcon';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { SortableList } from '../../components/list/SortableList';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** The order in which accounts are listed, here and where somebody pays. */
export const AccountsSortScreen = observer(function AccountsSortScreen({
  navigation,
  route,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [accounts, setAccounts] = useState(() => stores.accountsStore.filterAccounts.slice());
  const isChanged = useRef(false);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => isChanged.current });

  async function save() {
    if (!isChanged.current) return navigation.goBack();
    const { accountsStore } = stores;
    accountsStore.finalSortList = accounts.map(({ id }) => id);
    try {
      await withLoading(
        () =>
          new Promise<void>((resolve, reject) => {
            accountsStore.saveAccountsOrder(resolve, reject);
          }),
      );
      isChanged.current = false;
      Toast.success(t('saveSuccess'));
      if (navigation.isFocused()) navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('accountSort')}
        navigationRightItem={t('save')}
        onRightClickHandler={save}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <Text style={styles.tip}>{t('longPressDragForSort')}</Text>
        <SortableList
          items={accounts}
          itemKey={({ id }) => String(id)}
          onSort={(sorted) => {
            isChanged.current = true;
            setAccounts(sorted);
          }}
          renderItem={({ name, chanId }) => (
            <View style={styles.row}>
              <AccountIcon iconType={AccountIconTypeForChanId(chanId)} />
              <Text style={styles.name} numberOfLines={1}>
                {name}
              </Text>
              <IconFont {...IconConfigs.drag} />
            </View>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tip: { ...text.note, paddingHorizontal: 16, paddingVertical: 10 },
    row: {
      height: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.name, flex: 1 },
  });
}
