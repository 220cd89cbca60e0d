/*
 * Draws a bar with a save button, a switch between grid and single view, and an optional share
 * button. It holds no state: the count of selected pictures and the current view come from the
 * parent, and presses go back through callbacks. Save and share depend on the count, while the
 * switch works without a selection.
 */
import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { counted } from '../../core/texts/punctuation';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  shareable?: boolean;
  selectCount?: number;
  isGrid?: boolean;
  onChangeShowType?: () => void;
  onSaveAssets?: () => void;
  onShare?: () => void;
}

/** The bar below the image browser. */
export function Footer(props: Props) {
  const { shareable = true, selectCount = 0, isGrid = true } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // Empty at zero, so the buttons then show their bare text; otherwise the same count follows both
  // texts.
  const chosen = selectCount > 0 ? counted(selectCount) : '';
  // Builds save and share alike. With nothing selected the button is disabled and greyed, so
  // neither callback runs for an empty selection.
  const button = (text: string, onPress?: () => void) => (
    <DebouncedTouchable
      hitSlop={5}
      style={[styles.button, !selectCount && styles.disabled]}
      disabled={!selectCount}
      accessibilityRole="button"
      onPress={onPress}
    >
      <Text style={styles.text}>{text + chosen}</Text>
    </DebouncedTouchable>
  );
  return (
    <View style={styles.bar}>
      {button(t('saveToAlbum'), props.onSaveAssets)}
      <Touchable
        hitSlop={8}
        accessibilityRole="button"
        accessibilityLabel={t(isGrid ? 'showSinglePicture' : 'showAllPictures')}
        onPress={props.onChangeShowType}
      >
        <IconFont name={isGrid ? 'icon_list' : 'icon_single'} size={28} color="#999999" />
      </Touchable>
      {shareable ? button(t('share'), props.onShare) : null}
    </View>
  );
}

/**
 * The disabled background appends the alpha 7a, about 48%, to the primary colour. That works for a
 * six-digit hex colour, not for a name or an rgb() value.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 50,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: '#1b1b1d',
    },
    button: {
      height: 34,
      minWidth: 96,
      paddingHorizontal: 12,
      borderRadius: 17,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryButtonColor,
    },
    disabled: { backgroundColor: `${colors.qk_primaryColor}7a` },
    text: { ...text.body, color: colors.qk_depthBgInfoColor },
  });
}
