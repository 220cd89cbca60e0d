/*
 * Draws the progress of a printer's setup as numbered circles joined by lines. The labels and the
 * current index both come from printerSteps for the same session, and each circle's look follows
 * from comparing its place with that index. Being an observer, the bar redraws when the session's
 * phase changes.
 */
import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { CloudDeviceNetConfigSession } from '../netConfig/CloudDeviceNetConfigSession';
import { printerStepIndex, printerStepLabels } from './printerSteps';

interface Props {
  session: CloudDeviceNetConfigSession;
}

/** The three steps of a printer's set-up. */
export const PrinterStepBar = observer(function PrinterStepBar({ session }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const current = printerStepIndex(session);
  const isOnline = session.phase === 'online';
  return (
    <View style={styles.bar}>
      {printerStepLabels(session).map((label, place) => {
        const isCurrent = place === current && !isOnline;
        // With current = 1 of three steps, places 0 and 1 are filled and only 1 has the bold
        // label. Once online all are filled and none is current, whatever the index says.
        const isReached = isCurrent || place < current || isOnline;
        // The label is the React key, so the labels of one bar have to differ. Place 0 is falsy
        // and gets no line before it.
        return (
          <Fragment key={label}>
            {place ? <View style={styles.divider} /> : null}
            <View style={styles.step}>
              <View style={[styles.circle, isReached && styles.reached]}>
                <Text style={[styles.number, isReached && styles.reachedNumber]}>{place + 1}</Text>
              </View>
              <Text style={[styles.label, isCurrent && styles.current]}>{t(label)}</Text>
            </View>
          </Fragment>
        );
      })}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The line's top margin of 12 is half the circle's 24, which puts it at the circles' middle. The
  // bar aligns to the top, so longer labels don't shift it.
  return StyleSheet.create({
    bar: { flexDirection: 'row', alignItems: 'flex-start', paddingVertical: 4 },
    divider: {
      flex: 1,
      height: 1,
      marginTop: 12,
      backgroundColor: colors.qk_secondaryButtonBorderColor,
    },
    step: { width: 88, alignItems: 'center', gap: 6 },
    circle: {
      width: 24,
      height: 24,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryButtonBorderColor,
    },
    reached: { backgroundColor: colors.qk_primaryButtonColor },
    number: { ...text.caption, color: colors.qk_primaryInfoColor },
    reachedNumber: { color: colors.qk_depthBgInfoColor },
    label: { ...text.caption, textAlign: 'center' },
    current: { color: colors.qk_primaryColor, fontWeight: '600' },
  });
}
