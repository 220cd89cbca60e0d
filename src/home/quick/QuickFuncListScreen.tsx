import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { IconName } from '../../components/icons/IconFontSet';
import { UnreadView } from '../../components/list/UnreadView';
import {
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type MenuTarget, menuTargets } from '../drawer/menuTargets';
import { QuickFuncGrid, QuickFuncTile } from './QuickFuncTile';
import { QuickFuncView } from './QuickFuncView';
import { WrQuickFuncView } from './WrQuickFuncView';

/** Of the shop's menu, which nobody finds who looks for the till. */
const MONEY: {
  icon: IconName;
  target: MenuTarget & { right: string };
  title?: TextKey;
  /** What its title promises, beside the page. */
  toAct?: string;
}[] = [
  { icon: 'shoukuan-yue', target: menuTargets.accounts },
  { icon: 'statements', target: menuTargets.incomeExpenses },
  {
    icon: 'kuaijiegongneng-shoukuan',
    target: menuTargets.suppliers,
    title: 'paySuppliers',
    toAct: Features.provider.payingMoney,
  },
];

/** All functions that the user can start from here, his own ones first. */
export const QuickFuncListScreen = observer(function QuickFuncListScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { quickFuncStore, wrCommonStore } = stores;
  const { favorites, availableItems } = quickFuncStore;
  const groups = (
    [
      { title: 'myFunctions', items: favorites },
      { title: 'moreFunctions', items: availableItems.filter(({ selected }) => !selected) },
    ] as const
  ).filter(({ items }) => items.length);
  const money = MONEY.filter(({ target: { right }, toAct = right }) =>
    [right, toAct].every(PermissionSvc.hasPermission),
  );

  useEffect(() => {
    stores.quickFuncStore.renewFavorites();
  }, []);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigation={navigation}
        navigationTitleItem={t('quickFunctions')}
        navigationRightItem={t('edit')}
        onRightClickHandler={() => navigation.navigate('QuickFuncOrderScreen')}
      />
      <DuoContentSafeAreaView style={styles.body}>
        <ScrollView contentContainerStyle={styles.content}>
          {wrCommonStore?.isWrConnected ? <WrQuickFuncView navigation={navigation} /> : null}
          {quickFuncStore.failure ? (
            <UnreadView
              error={quickFuncStore.failure}
              onRetry={() => quickFuncStore.loadFavorites()}
            />
          ) : null}
          {groups.map(({ title, items }) => (
            <View key={title} style={styles.group}>
              <Text role="heading" style={styles.title}>
                {t(title)}
              </Text>
              <QuickFuncView navigation={navigation} items={items} />
            </View>
          ))}
          {money.length ? (
            <View style={styles.group}>
              <Text role="heading" style={styles.title}>
                {t('cashFlow')}
              </Text>
              <QuickFuncGrid>
                {money.map(({ icon, target, title = target.title }) => (
                  <QuickFuncTile
                    key={icon}
                    text={t(title)}
                    iconName={icon}
                    iconBackgroundColor={GradientColors.green}
                    onPress={() => navigation.navigate(target.screen, target.params?.())}
                  />
                ))}
              </QuickFuncGrid>
            </View>
          ) : null}
        </ScrollView>
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
    body: { flex: 1 },
    content: {
      width: '100%',
      maxWidth: 720,
      alignSelf: 'center',
      paddingHorizontal: 8,
      paddingVertical: 16,
      gap: 20,
    },
    group: { gap: 4 },
    title: { ...text.value, paddingHorizontal: 8, fontWeight: '600' },
  });
}
