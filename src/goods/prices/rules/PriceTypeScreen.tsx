import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { IconConfigs } from '../../../components/icons/IconConfigs';
import { IconFont } from '../../../components/icons/IconFont';
import { EmptyView } from '../../../components/list/EmptyView';
import { RefreshableList } from '../../../components/list/RefreshableList';
import { RefreshState } from '../../../components/list/RefreshState';
import { SeparatorLine } from '../../../components/list/SeparatorLine';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../../duo/ownedNavigation';
import { Page } from '../../../duo/Page';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { PriceType } from '../PriceTypeStore';
import { describePriceType } from './describeRule';
import { priceTypeEditor } from './priceTypeEditor';

/** The prices at which the shop sells, and how each follows from another. */
export const PriceTypeScreen = observer(function PriceTypeScreen({ navigation }: ScreenProps) {
  const [isRefreshing, setRefreshing] = useState(false);
  const { priceTypeStore } = stores;

  const reload = useCallback(async () => {
    setRefreshing(true);
    const shops = stores.shopManageStore.loadAllShops().catch(showError);
    await Promise.all([stores.priceTypeStore.getPriceItems(() => undefined), shops]);
    setRefreshing(false);
  }, []);

  useEffect(() => {
    reload();
  }, [reload]);

  async function open(priceType: PriceType) {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.funcSetting.setting)) return;
    const owned = ownedNavigation(navigation);
    try {
      const editor = await priceTypeEditor();
      priceTypeStore.select(priceType);
      owned.navigate(editor);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('priceType')} />
      <DuoContentSafeAreaView>
        <RefreshableList
          data={priceTypeStore.priceList}
          estimatedItemSize={64}
          keyExtractor={({ id }: PriceType) => String(id)}
          refreshState={isRefreshing ? RefreshState.HeaderRefreshing : RefreshState.Idle}
          onHeaderRefresh={reload}
          ItemSeparatorComponent={SeparatorLine}
          ListEmptyComponent={isRefreshing ? undefined : EmptyView}
          renderItem={({ item }: { item: PriceType }) => (
            <PriceTypeRow priceType={item} onPress={() => open(item)} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  priceType: PriceType;
  onPress: () => void;
}

const PriceTypeRow = observer(function PriceTypeRow({ priceType, onPress }: RowProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isStopped = priceType.flag !== 1;
  return (
    <DebouncedTouchable
      style={[styles.row, isStopped && styles.stopped]}
      accessibilityRole="button"
      onPress={onPress}
    >
      <View style={styles.texts}>
        <View style={styles.names}>
          <Text style={styles.name}>{priceType.codeName}</Text>
          {priceType.isDefault ? <Text style={styles.tag}>{t('default')}</Text> : null}
        </View>
        <Text style={styles.note}>{describePriceType(priceType)}</Text>
      </View>
      {isStopped ? <IconFont {...IconConfigs.stopUsed} size={39} /> : null}
      <IconFont name="ic_arrow_10" size={10} color={colors.qk_tertiaryInfoColor} />
    </DebouncedTouchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    stopped: { backgroundColor: colors.qk_primaryBackgroundColor },
    texts: { flex: 1, gap: 4 },
    names: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: text.value,
    tag: text.tag,
    note: text.note,
  });
}
