import { useCallback, useEffect, useRef } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type EchartsHandle, EchartsView } from '../../components/picture/EchartsView';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** A chart takes what is posted only once it is ready. */
export function PortraitChart({ option }: { option?: object }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const chart = useRef<EchartsHandle>(null);
  const text = option && JSON.stringify(option);
  const draw = useCallback(() => {
    if (text) chart.current?.postMessage(text);
  }, [text]);
  useEffect(draw, [draw]);
  const height = 168 * ScreenScale.heightScale();
  if (!option) {
    return (
      <View style={[styles.empty, { height }]}>
        <Text style={styles.note}>{t('hasNoData')}</Text>
      </View>
    );
  }
  return <EchartsView webRef={chart} onload={draw} style={{ width: '100%', height }} />;
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    empty: { alignItems: 'center', justifyContent: 'center' },
    note: texts(theme).note,
  });
}
