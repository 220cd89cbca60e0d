import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SearchBar } from '../../../components/filter/SearchBar';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { Touchable } from '../../../components/form/Touchable';
import { IconFont } from '../../../components/icons/IconFont';
import { EmptyView } from '../../../components/list/EmptyView';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { DefaultScanAdaptor } from '../../../components/scan/ScanAdaptor';
import { ScanSvc } from '../../../components/scan/ScanSvc';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { useScannedCodes } from '../../../devices/useScannedCodes';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { Page } from '../../../duo/Page';
import { navigationRef } from '../../../navigation/navigationRef';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { VerifyCouponsCell } from './VerifyCouponsCell';
import { type UsedVoucher, VerifyCouponsStore } from './VerifyCouponsStore';

interface Params {
  used?: readonly UsedVoucher[];
  onSelected: (vouchers: UsedVoucher[]) => void;
}

/** Checks the vouchers of other platforms with which a customer pays. */
export const VerifyCouponsScreen = observer(function VerifyCouponsScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new VerifyCouponsStore(route.params.used));
  const [code, setCode] = useState('');

  useScannedCodes(find);

  /** Gives whether nothing is left to be looked up. */
  async function find(text: string) {
    if (!text.trim()) return true;
    try {
      await withLoading(() => store.find(text));
      setCode('');
      return true;
    } catch (error) {
      if (navigation.isFocused()) showError(error);
      return false;
    }
  }

  function scan() {
    const adaptor = new DefaultScanAdaptor('all');
    adaptor.setResultCb((text) => {
      navigationRef.pop();
      find(text);
      return false;
    });
    ScanSvc.shared().scan(adaptor);
  }

  async function confirm() {
    const isFound = await find(code);
    // Whoever went back meanwhile may be at another bill.
    if (!isFound || !navigation.isFocused()) return;
    route.params.onSelected(store.vouchers);
    navigation.goBack();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('Check of certificate')}
        navigationRightItem={
          <Touchable
            hitSlop={12}
            accessibilityRole="button"
            accessibilityLabel={t('scan')}
            onPress={scan}
          >
            <IconFont name="ic_scan" size={20} color={colors.qk_primaryInfoColor} />
          </Touchable>
        }
      />
      <View style={styles.search}>
        <SearchBar
          style={styles.field}
          hint={t('voucherCode')}
          value={code}
          onChangeText={setCode}
          onSubmitSearch={find}
        />
        <Touchable hitSlop={10} accessibilityRole="button" onPress={() => find(code)}>
          <Text style={styles.action}>{t('checkVoucher')}</Text>
        </Touchable>
      </View>
      <Text style={styles.hint}>{t('voucherHint')}</Text>
      <FlatList
        data={store.vouchers}
        contentContainerStyle={styles.content}
        keyExtractor={({ coupon }) => String(coupon.id)}
        ItemSeparatorComponent={SeparatorLine}
        ListEmptyComponent={EmptyView}
        renderItem={({ item }) => (
          <VerifyCouponsCell
            voucher={item}
            onCountChange={(count) => store.setCount(item.coupon.id, count)}
          />
        )}
      />
      <ConfirmButton
        style={[styles.confirm, { marginBottom: bottom + 12 }]}
        text={t('confirm')}
        onPress={confirm}
      />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    field: { flex: 1 },
    action: { ...text.name, color: colors.qk_primaryColor },
    hint: { ...text.caption, padding: 12, paddingLeft: 20 },
    content: { flexGrow: 1 },
    confirm: { width: '92%', maxWidth: 560, alignSelf: 'center', marginTop: 12 },
  });
}
