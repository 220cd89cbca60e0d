/*
 * Sets up the page around the list of got goods: it creates the list's store from the route's
 * parameters, puts icon links into the header and hands store and navigation on to the list. The
 * store lives as long as the mounted screen, so the range and search survive its renders.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { useTheme } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GetGoodsList } from './GetGoodsList';
import { GetGoodsStore, type GotParams } from './GetGoodsStore';

/**
 * `screen` is both the navigation target and the React key, so each may occur once. The title
 * isn't visible, as a link shows its icon alone; it is translated while rendering and serves as
 * the accessibility label.
 */
const LINKS: { icon: IconName; title: TextKey; screen: string }[] = [
  { icon: 'guanlianshangyou', title: 'supplierAccounts', screen: 'SupplierAccountScreenV3' },
  { icon: 'kuaijiegongneng-pandian', title: 'checkGoods', screen: 'GetGoodsCheckGoodsScreen' },
  { icon: 'ic_image', title: 'oneKeyDownloadImage', screen: 'OneKeyDownloadListScreenV3' },
];

/** Everything that the shop got from its suppliers; in its header the ways to the rest about them. */
export function GetGoodsScreen({ navigation, route }: ScreenProps<GotParams | undefined>) {
  const { colors } = useTheme();
  // The screen may be opened without parameters. All three are then undefined, and the store falls
  // back to its own default of including photos.
  const { start, end, withoutPhotos } = route.params ?? {};
  // The initializer runs on the first render only, which keeps one store for the mounted screen.
  // Parameters that change later don't reach it.
  const [store] = useState(() => new GetGoodsStore({ start, end, withoutPhotos }));
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('getGoodsTitle')}
        navigationRightItem={
          <View style={styles.links}>
            {LINKS.map(({ icon, title, screen }) => (
              <Touchable
                key={screen}
                style={styles.link}
                accessibilityRole="button"
                accessibilityLabel={t(title)}
                onPress={() => navigation.navigate(screen)}
              >
                <IconFont name={icon} size={20} color={colors.qk_primaryInfoColor} />
              </Touchable>
            ))}
          </View>
        }
      />
      <DuoContentSafeAreaView>
        <GetGoodsList store={store} navigation={navigation} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

/**
 * A 20 wide icon centred in a 44 wide link has 12 free on either side; the margin of -12 takes
 * back just that on the right. Changing either size calls for another margin.
 */
const styles = StyleSheet.create({
  // The last icon stands as near to the edge as others.
  links: { flexDirection: 'row', marginRight: -12 },
  link: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
