import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { PagedList } from '../../components/list/PagedList';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Customer } from '../CustomerApiSvc';
import { ChangeBindVipStore } from './ChangeBindVipStore';

/** Gives a customer's card to somebody who has none. */
export function ChangeBindVipScreen({
  navigation,
  route,
}: ScreenProps<{ custId: number; vipId: number }>) {
  const { custId, vipId } = route.params;
  const [store] = useState(() => new ChangeBindVipStore(vipId, custId));
  const page = useDuoNewbieActivity();

  function search(text: string) {
    store.searchToken = text.trim();
    store.reload().catch(showError);
  }

  async function bind(customer: Customer) {
    const message = t('changeBindTip', { name: customer.userName });
    if (!(await asyncConfirmAlert({ message, showCancelBtn: true }))) return;
    try {
      await withLoading(() => store.changeBind(customer));
    } catch (error) {
      return showError(error);
    }
    Toast.success(t('changeBindSuccess'));
    if (page.valid()) navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('changeBind')} />
      <DuoContentSafeAreaView>
        <SearchBar hint={t('searchByNameAndTel')} onChangeText={search} />
        <PagedList
          store={store}
          estimatedItemSize={65}
          emptyText={t('noCusInfo')}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => <Row customer={item} onBind={() => bind(item)} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function Row({ customer, onBind }: { customer: Customer; onBind: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { userName, mobile = HIDDEN, vxCaption } = customer;
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {userName}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {[mobile, vxCaption?.rank, vxCaption?.shopId].filter(Boolean).join('  ')}
        </Text>
      </View>
      <DebouncedTouchable
        style={styles.button}
        hitSlop={7}
        accessibilityRole="button"
        accessibilityLabel={`${t('bind')} ${userName}`}
        onPress={onBind}
      >
        <Text style={styles.buttonText} numberOfLines={1}>
          {t('bind')}
        </Text>
      </DebouncedTouchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 65,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    button: {
      minWidth: 75,
      height: 30,
      paddingHorizontal: 12,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 15,
      backgroundColor: colors.qk_primaryButtonColor,
    },
    buttonText: { ...text.body, color: colors.qk_depthBgInfoColor },
  });
}
