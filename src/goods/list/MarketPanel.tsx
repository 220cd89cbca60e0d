import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { t } from '../../core/texts/i18n';
import { openMarketPage } from '../../marketing/openMarketPage';
import type { ScreenProps } from '../../navigation/ScreenProps';

interface Props {
  spuId: number;
  navigation: ScreenProps['navigation'];
  onClose: () => void;
}

/** What the app market offers for one style, over its card. */
export const MarketPanel = observer(function MarketPanel({ spuId, navigation, onClose }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const open = (appCode: string) =>
    openMarketPage({ path: '/portal/#/jump', appCode, spuId }, (url) =>
      navigation.navigate('WebScreen', { url }),
    );
  return (
    <ScrollView horizontal style={styles.panel} contentContainerStyle={styles.plugins}>
      {AppMarketConfig.plugins.map(({ id, name, appCode }) => (
        <Touchable
          key={id}
          style={styles.plugin}
          accessibilityRole="button"
          onPress={() => open(appCode)}
        >
          <IconFont name="yingxiao-yingyong-biaoti" size={26} color={colors.qk_primaryColor} />
          <Text style={styles.name} numberOfLines={1}>
            {name}
          </Text>
        </Touchable>
      ))}
      <Touchable
        style={styles.plugin}
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={onClose}
      >
        <IconFont name="ic_close" size={18} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
    </ScrollView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    panel: { ...StyleSheet.absoluteFill, backgroundColor: colors.qk_secondaryBackgroundColor },
    plugins: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 12 },
    plugin: { width: 84, minHeight: 64, alignItems: 'center', justifyContent: 'center', gap: 8 },
    name: texts(theme).note,
  });
}
