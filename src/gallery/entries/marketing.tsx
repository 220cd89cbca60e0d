/*
 * Shows marketing tiles in two groups and a row of action icons with different counts. The tiles
 * are described by plain item arrays, and MarketingAppView hands the pressed item to a shared
 * handler that shows its title.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { ActionItem } from '../../components/icons/ActionItem';
import { AssetImages } from '../../components/picture/AssetImages';
import { Toast } from '../../components/popup/Toast';
import { GradientColors } from '../../components/theme/ThemeKit';
import type { MarketingAppItem } from '../../marketing/tiles/AppItem';
import {
  AiModelIcon,
  AiTryOnIcon,
  AiVideoIcon,
  MarketingActivityIcon,
  TrafficAcquisitionIcon,
} from '../../marketing/tiles/gradientIcons';
import { JwBadge } from '../../marketing/tiles/JwBadge';
import { MarketingAppView } from '../../marketing/tiles/MarketingAppView';
import { Section } from '../Section';

/**
 * These tiles bring finished elements for the icon and its badge, where the second array gives
 * icon names or a picture.
 */
const aiItems: MarketingAppItem[] = [
  { title: 'AI视频', iconElement: <AiVideoIcon />, subIconElement: <JwBadge /> },
  { title: 'AI穿搭', iconElement: <AiModelIcon />, subIconElement: <JwBadge /> },
  { title: 'AI试衣', iconElement: <AiTryOnIcon />, subIconElement: <JwBadge /> },
];

/**
 * Covers the variants of an item: a named icon without a background, one with a gradient, and a
 * picture. AssetImages.img() is called here as the module loads, so the picture is chosen once and
 * not on each render.
 */
const items: MarketingAppItem[] = [
  { title: '碰碰贴', iconName: 'yingyong-pengpengtie' },
  {
    title: '平台授权',
    iconName: 'yingyong-pingtaishouquan',
    iconBackgroundColor: GradientColors.red1,
  },
  {
    title: '多倍积分',
    iconName: 'yingyong-duobeijifen',
    iconBackgroundColor: GradientColors.green,
  },
  { title: '短信营销', iconName: 'yingyong-duanxin', iconBackgroundColor: GradientColors.blue },
  { title: '图片', icon: AssetImages.img().SPU_DEFAULT_90 },
];

/**
 * Reads nothing but the title, which is why both groups can share it whatever kind of icon their
 * items have.
 */
const tell = ({ title }: MarketingAppItem) => Toast.show(title);

/**
 * The counts include 0 as a number and as a string. Prefixing the key with the type gives
 * "number0" and "string0", where the bare values would both become the key "0". JSON.stringify
 * keeps the quotes of the string, so the two captions differ as well.
 */
export default function Marketing() {
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <MarketingAppView
        title="AI中心"
        customTitleIcon={<MarketingActivityIcon />}
        items={aiItems}
        onItemPress={tell}
      />
      <MarketingAppView
        title="引流获客"
        subTitle="让更多顾客找到店铺"
        customTitleIcon={<TrafficAcquisitionIcon />}
        navRightItem={{ title: '更多', onPress: () => Toast.show('更多') }}
        items={items}
        onItemPress={tell}
      />
      <Section title="Actions with a count" style={styles.actions}>
        {[3, 0, '0'].map((num) => (
          <ActionItem
            key={typeof num + num}
            iconConfig={{ name: 'yingyong-duanxin', size: 30, color: '#FF7733' }}
            title={`数量 ${JSON.stringify(num)}`}
            num={num}
            subIcon={AssetImages.img().SPU_DEFAULT_90}
          />
        ))}
      </Section>
    </ScrollView>
  );
}

/**
 * The actions are spread evenly over one line, which leaves equal room around each of the three.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 12 },
  actions: { flexDirection: 'row', justifyContent: 'space-around' },
});
