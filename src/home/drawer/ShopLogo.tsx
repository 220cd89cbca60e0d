import { observer } from 'mobx-react-lite';
import { type ImageStyle, type StyleProp, StyleSheet } from 'react-native';
import { AssetImages } from '../../components/picture/AssetImages';
import { ReportingImage } from '../../components/picture/ReportingImage';
import { useTheme } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { newerVersion } from '../updates/newerVersion';
import { BadgeHOC } from './BadgeHOC';

/** Leads to the shop's menu. A dot says that the customer service has written, or that there is a newer version. */
export const ShopLogo = observer(function ShopLogo({ style }: { style: StyleProp<ImageStyle> }) {
  const { isDark } = useTheme();
  const images = AssetImages.img();
  const hasNews = stores.commonStore.unreadCustomerServiceMessageCount > 0 || newerVersion.get();
  return (
    <BadgeHOC badgeHidden={!hasNews} badgeStyle={styles.dot}>
      <ReportingImage
        source={stores.shopManageStore.detail.logoUrl}
        defaultSource={isDark ? images.SPU_DEFAULT_DARK_90 : images.SPU_DEFAULT_90}
        style={style}
      />
    </BadgeHOC>
  );
});

const styles = StyleSheet.create({
  dot: {
    top: 0,
    right: 0,
    width: 9,
    height: 9,
    borderRadius: 4.5,
    borderWidth: 1,
    borderColor: '#FFFFFF',
  },
});
