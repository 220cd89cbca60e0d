import { StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';

interface Props {
  title: string;
  /** Leaves the whole refund. */
  onClose: () => void;
}

/** The bar of the refund's pages. */
export function SalesRefundHeader({ title, onClose }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <NavigationHeaderWithRoute
      navigationTitleItem={title}
      statusBarStyle="dark-content"
      navigationRightItem={
        <Touchable
          hitSlop={{ left: 20, right: 20, top: 10, bottom: 10 }}
          accessibilityRole="button"
          onPress={onClose}
        >
          <Text style={styles.close}>{t('close')}</Text>
        </Touchable>
      }
    />
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({ close: texts(theme).body });
}
