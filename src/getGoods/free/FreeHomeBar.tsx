import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StatusBar, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { AccountPicture } from './AccountPicture';

interface Props {
  /** Leads to the account's own pages. */
  onAvatar?: () => void;
  onBack?: () => void;
  /** At the right end. */
  children?: ReactNode;
}

/** The head of a free account's pages. */
export const FreeHomeBar = observer(function FreeHomeBar({ onAvatar, onBack, children }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { top } = useSafeAreaInsets();
  return (
    <View style={{ paddingTop: top }}>
      <StatusBar barStyle="light-content" />
      <LinearGradient {...colors.chromeColor} style={StyleSheet.absoluteFill} />
      <View style={styles.row}>
        {onBack ? (
          <Touchable
            hitSlop={12}
            accessibilityRole="button"
            accessibilityLabel={t('back')}
            onPress={onBack}
          >
            <IconFont name="ic_back" size={20} color="#fff" />
          </Touchable>
        ) : null}
        {onAvatar ? (
          <Touchable
            hitSlop={8}
            accessibilityRole="button"
            accessibilityLabel={t('myAccount')}
            onPress={onAvatar}
          >
            <AccountPicture size={30} />
          </Touchable>
        ) : null}
        <Text style={styles.title} numberOfLines={1}>
          {stores.userStore.user?.shopName}
        </Text>
        {children}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: {
      height: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 14,
    },
    title: { ...texts(theme).heading, flex: 1, color: '#fff' },
  });
}
