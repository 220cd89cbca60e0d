/*
 * Shows ETicketForm in a sheet that covers the lower part of the window over a dimmed background.
 * The sheet owns the store and shares it with the form. The strip above the sheet and the close
 * button both call the same leave, so neither way out skips the check for unsaved input.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ETicketEditStore } from './ETicketEditStore';
import { ETicketForm } from './ETicketForm';

/**
 * The photo is a little lower than on the full page, as the sheet has less height.
 */
const PHOTO_HEIGHT = 220;

/** The form of a ticket of one photo over the page that opened it. */
export function ETicketEditSheet(props: ScreenProps) {
  const { navigation, route } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const [store] = useState(() => new ETicketEditStore());
  // The store is asked on leaving, not on rendering; after a successful save it reports no
  // changes.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  // The strip on top is hidden from screen readers, which have the labelled close button for the
  // same purpose. The bottom inset is added as padding, so the footer stays clear of the system's
  // bar.
  return (
    <View style={styles.page}>
      <Pressable style={styles.rest} accessible={false} onPress={leave} />
      <View style={[styles.sheet, { paddingBottom: bottom }]}>
        <View style={styles.header}>
          <Text style={styles.title}>{t('newTicket')}</Text>
          <Touchable
            hitSlop={12}
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            onPress={leave}
          >
            <IconFont name="ic_close" size={16} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
        </View>
        <ETicketForm {...props} store={store} photoHeight={PHOTO_HEIGHT} />
      </View>
    </View>
  );
}

/**
 * rest takes 14% of the height and the sheet what remains: of 800 points, 112 and 688. On wide
 * windows the sheet stops at 640 and is centred.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: '#00000080' },
    rest: { height: '14%' },
    sheet: {
      flex: 1,
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      overflow: 'hidden',
      borderTopLeftRadius: 16,
      borderTopRightRadius: 16,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    header: {
      height: 52,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).title,
  });
}
