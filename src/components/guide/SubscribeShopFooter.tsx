/*
 * Puts a checkbox for choosing everything into the bottom bar, beside the confirmation that
 * `BillFooterBar` is given. Like the cells, it only shows what it is told: a press calls the
 * owner, and the tick follows when `isSelAll` comes back changed.
 */
import { StyleSheet, Text } from 'react-native';
import { t } from '../../core/texts/i18n';
import { Touchable } from '../form/Touchable';
import { Tick } from '../icons/Tick';
import { BillFooterBar } from '../picker/BillFooterBar';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  isSelAll: boolean;
  /**
   * Gets no new value, so the owner has to work out from its own state whether all or none are
   * chosen next.
   */
  onSelAllStateChange: () => void;
  onConfirm: () => void;
}

export function SubscribeShopFooter({ isSelAll, onSelAllStateChange, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <BillFooterBar onConfirm={onConfirm}>
      <Touchable
        style={styles.all}
        hitSlop={{ left: 20, right: 20, top: 10, bottom: 10 }}
        accessibilityRole="checkbox"
        aria-checked={isSelAll}
        onPress={onSelAllStateChange}
      >
        <Tick isOn={isSelAll} />
        <Text style={styles.allText}>{t('selectAll')}</Text>
      </Touchable>
    </BillFooterBar>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    all: { marginLeft: 16, flexDirection: 'row', alignItems: 'center' },
    allText: { ...text.label, marginLeft: 5 },
  });
}
