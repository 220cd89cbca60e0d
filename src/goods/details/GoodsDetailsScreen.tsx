import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { TryOnShareButton } from '../../ai/tryOn/TryOnShareButton';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { showError } from '../../components/popup/showError';
import { useTheme } from '../../components/theme/ThemeKit';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { createVxTabNavigator } from '../../navigation/createVxTabNavigator';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsEditScreen } from '../editor/GoodsEditScreen';
import { editorRights } from '../editor/goodsRights';
import { shareWithCustomer } from '../share/shareWithCustomer';
import { useGoodsShares } from '../share/useGoodsShares';
import { GoodsStatisticalScreen } from '../statistics/GoodsStatisticalScreen';
import { statisticalTiles } from '../statistics/statisticalTiles';

interface Params {
  goodsId: number | string;
  /** Whose stock is shown. */
  shopId?: number | string;
  /** The goods may only be looked at. */
  disabledEdit?: boolean;
}

const Tab = createVxTabNavigator();

const FIGURES = 'GoodsStatisticalScreen';

/** Everything about a style, from where it is changed or copied, and its figures. */
export const GoodsDetailsScreen = observer(function GoodsDetailsScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { goodsId, shopId, disabledEdit } = route.params;
  const shownRoute = useMemo(
    () => ({ ...route, params: { type: 'check' as const, goodsId, shopId, hideNav: true } }),
    [route, goodsId, shopId],
  );

  // A navigation by name would return to an editor that is open for other goods.
  const edit = () => navigation.push('GoodsEditScreen', { type: 'edit', goodsId });

  async function onCopy() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.add)) return;
    if (!(await PermissionSvc.checkChainAllowCreateSpu(navigation.isFocused))) return;
    navigation.push('GoodsEditScreen', { type: 'add', goodsId });
  }

  const { shared, tryOnStyle } = useGoodsShares(goodsId, disabledEdit);
  const share = () => shareWithCustomer(goodsId, shared?.shareUrl ?? '').catch(showError);

  const { hasPermission } = PermissionSvc;
  const tryOn = tryOnStyle && <TryOnShareButton style={tryOnStyle} navigation={navigation} />;
  const more = [
    { key: 'share', title: t('shareWithCustomer'), isOffered: Boolean(shared), onPress: share },
    {
      key: 'copy',
      title: t('copyGoods'),
      isOffered: hasPermission(Features.goods.add),
      onPress: onCopy,
    },
  ].filter(({ isOffered }) => isOffered);
  // More than three would leave no room for the titles.
  const actions = [
    { key: 'tryOn', isOffered: Boolean(tryOn), element: tryOn },
    {
      key: 'edit',
      isOffered: editorRights.some(hasPermission),
      iconConfig: { name: 'danju-bianji' as const, size: 22 },
      label: t('edit'),
      onPress: edit,
    },
    { key: 'more', isOffered: more.length > 0, element: <MoreMenu items={more} /> },
  ].filter(({ isOffered }) => isOffered && !disabledEdit);

  const hasFigures = statisticalTiles().length > 0;
  const { GOODS_DETAIL_ENTRY } = LocalEventKeys;
  const showsFiguresFirst =
    hasFigures && LocalSettings.getLocalSettingByKeyAsync(GOODS_DETAIL_ENTRY) === '1';
  return (
    <Tab.Navigator
      lazy
      swipeEnabled={false}
      tabBarOptions={{ contentStyle: 'dark-content' }}
      initialRouteName={showsFiguresFirst ? FIGURES : undefined}
    >
      <Tab.Screen
        name="GoodsEditScreen"
        options={{ title: t('goodsDetail'), rightNavActions: actions }}
      >
        {() => <GoodsEditScreen key={goodsId} navigation={navigation} route={shownRoute} />}
      </Tab.Screen>
      {hasFigures ? (
        <Tab.Screen name={FIGURES} options={{ title: t('dataStatistics') }}>
          {() => <GoodsStatisticalScreen key={goodsId} navigation={navigation} route={route} />}
        </Tab.Screen>
      ) : null}
    </Tab.Navigator>
  );
});

type MoreItem = { key: string; title: string; onPress: () => void };

function MoreMenu({ items }: { items: MoreItem[] }) {
  const { colors } = useTheme();
  return (
    <DropdownMenu items={items} onSelectItem={({ onPress }) => onPress()}>
      <View style={styles.more} accessibilityLabel={t('more')}>
        <IconFont {...IconConfigs.menuMore} color={colors.qk_primaryInfoColor} />
      </View>
    </DropdownMenu>
  );
}

const styles = StyleSheet.create({
  more: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
