import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { TryOnShareButton } from '../../ai/tryOn/TryOnShareButton';
import { showError } from '../../components/popup/showError';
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
  const actions = [
    { key: 'tryOn', isOffered: Boolean(tryOn), element: tryOn },
    {
      key: 'share',
      isOffered: Boolean(shared),
      iconConfig: { name: 'ic_share' as const, size: 22 },
      label: t('shareWithCustomer'),
      onPress: share,
    },
    { title: t('edit'), isOffered: editorRights.some(hasPermission), onPress: edit },
    { title: t('copyGoods'), isOffered: hasPermission(Features.goods.add), onPress: onCopy },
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
