import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsEditScreen } from '../editor/GoodsEditScreen';
import { editorRights } from '../editor/goodsRights';

interface Params {
  goodsId: number | string;
  /** Whose stock is shown. */
  shopId?: number | string;
  /** The goods may only be looked at. */
  disabledEdit?: boolean;
}

/** Everything about a style, from where it is changed or copied. */
export const GoodsDetailsScreen = observer(function GoodsDetailsScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { goodsId, shopId, disabledEdit } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const shownRoute = useMemo(
    () => ({ ...route, params: { type: 'check' as const, goodsId, shopId, hideNav: true } }),
    [route, goodsId, shopId],
  );

  // A navigation by name would return to an editor that is open for other goods.
  const edit = () => navigation.push('GoodsEditScreen', { type: 'edit', goodsId });

  async function onCopy() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.add)) return;
    if (!(await PermissionSvc.checkChainAllowCreateSpu())) return;
    navigation.push('GoodsEditScreen', { type: 'add', goodsId });
  }

  const { hasPermission } = PermissionSvc;
  const actions = [
    { title: t('edit'), isOffered: editorRights.some(hasPermission), run: edit },
    { title: t('copyGoods'), isOffered: hasPermission(Features.goods.add), run: onCopy },
  ].filter(({ isOffered }) => isOffered && !disabledEdit);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('GoodsDetailsScreen')}
        navigationRightItems={actions.map(({ title }) => title)}
        onRightItemsClickHandler={(index) => actions[index].run()}
      />
      <GoodsEditScreen key={goodsId} navigation={navigation} route={shownRoute} />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
