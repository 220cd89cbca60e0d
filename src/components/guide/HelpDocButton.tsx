import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { t } from '../../core/texts/i18n';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { openHelpDoc } from './openHelpDoc';

/** Floats over the lower right corner of a page, and opens the document that explains it. */
export function HelpDocButton({ docId }: { docId: string }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  if (!hasMakerPages()) return null;
  return (
    <Touchable
      style={[styles.button, { bottom: bottom + 24 }]}
      accessibilityRole="button"
      accessibilityLabel={t('helpCenter')}
      onPress={() => openHelpDoc(docId)}
    >
      <IconFont name="ic_tips" size={22} color={colors.qk_primaryColor} />
    </Touchable>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    button: {
      position: 'absolute',
      right: 16,
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 22,
      boxShadow: '0 2px 6px #0000001f',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
