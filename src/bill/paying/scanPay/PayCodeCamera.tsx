/*
 * Asks for camera permission once on mounting and draws one of three things: a hint to use the
 * scan gun, nothing, or the live camera. The hint stands until permission is granted and comes
 * back when the camera reports itself missing. Of the codes seen together the first one goes to
 * the caller, and torch support is reported upwards through onReady.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { requestCameraPermission } from '../../../components/picture/devicePermissions';
import { useIsForeground } from '../../../components/scan/useIsForeground';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { CodeCamera } from '../../../platform/CodeCamera';
import type { CodeCameraProps } from '../../../platform/CodeCameraProps';

interface Props {
  isTorchOn: boolean;
  onReady: (hasTorch: boolean) => void;
  /**
   * Nothing is filtered here, so the caller has to cope with repeated codes and with codes that
   * aren't for paying.
   */
  onCode: (code: string) => void;
}

/**
 * Kept outside the component so that every render passes the same array.
 */
const types: CodeCameraProps['types'] = ['qr', 'code128'];

/** Reads payment codes with the camera; without one it says how else they are read. */
export function PayCodeCamera({ isTorchOn, onReady, onCode }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isReady, setReady] = useState(false);
  const isForeground = useIsForeground();

  useEffect(() => {
    // The answer may come after unmounting; the flag then keeps it from setting state.
    let isMounted = true;
    requestCameraPermission().then((answer) => {
      if (isMounted) setReady(answer === 'granted');
    });
    return () => {
      isMounted = false;
    };
  }, []);

  if (!isReady) {
    return (
      <View style={styles.hint}>
        <IconFont name="zhifu-saomaqiang" size={64} color={colors.qk_primaryColor} />
        <Text style={styles.hintText}>{t('scanPayCodeWithGun')}</Text>
      </View>
    );
  }
  // Out of the foreground the camera is unmounted, but isReady stays, so it returns without asking
  // for permission again.
  if (!isForeground) return null;
  return (
    <CodeCamera
      style={StyleSheet.absoluteFill}
      types={types}
      isTorchOn={isTorchOn}
      onReady={onReady}
      onCodes={([code]) => code && onCode(code.value)}
      onMissing={() => setReady(false)}
    />
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    hint: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 16, padding: 16 },
    hintText: { ...text.body, textAlign: 'center' },
  });
}
