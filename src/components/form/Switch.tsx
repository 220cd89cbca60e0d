import { Platform, Switch as PlatformSwitch, type SwitchProps } from 'react-native';
import { useTheme } from '../theme/ThemeKit';

const trackColors = {
  ios: {
    light: { true: '#6AC366', false: '#E9E9E9' },
    dark: { true: '#35c373', false: '#444444' },
  },
  android: {
    light: { true: '#BFDADE', false: '#B2B2B2' },
    dark: { true: '#a9dec7', false: '#B2B2B2' },
  },
};

export function Switch(props: SwitchProps) {
  const { isDark } = useTheme();
  const colors = Platform.OS === 'android' ? trackColors.android : trackColors.ios;
  return (
    <PlatformSwitch
      {...props}
      {...browserThumb}
      trackColor={isDark ? colors.dark : colors.light}
      // In browsers it would look as if it could be switched.
      style={[props.style, props.disabled && { opacity: 0.4 }]}
    />
  );
}

// Browsers draw the thumb of a switched-on control in a colour of their own.
const browserThumb = Platform.OS === 'web' ? { thumbColor: '#fff', activeThumbColor: '#fff' } : {};
