/*
 * Plays a looping animation cut from one sprite sheet, with the list of steps it illustrates.
 * `place` is the index of the current frame, and from that frame follow the picture's offset, its
 * duration, the highlighted step and the counter. An effect moves `place` on by timer while
 * `isPlaying` holds, and the buttons below change only these two states.
 */
import { useEffect, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { printerHotspotGuideSprite } from './printerHotspotGuideSprite';

/**
 * Metro resolves the image at bundling, so the path has to stay a literal string.
 */
const sheet = require('../../resource/img/printer-hotspot-start.png');

const { frames, steps, frameWidth, sheetWidth, sheetHeight } = printerHotspotGuideSprite;

/**
 * The keys have to match the names in `steps`; `as const` keeps the values as literal text keys
 * that `t` accepts.
 */
const TEXTS = {
  hold: 'cloudNetConfigPrinterGuideHold',
  wait: 'cloudNetConfigPrinterGuideWait',
  done: 'cloudNetConfigPrinterGuideDone',
} as const;

const SIDE = 200;
const COMPACT_SIDE = 140;

/** Shows how a printer is made to open its own network. `compact` stands among other things. */
export function PrinterHotspotGuide({ compact = true }: { compact?: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [place, setPlace] = useState(0);
  const [isPlaying, setIsPlaying] = useState(true);
  const { step, x, y, durationMs } = frames[place];

  // Each frame gets its own timeout. The cleanup clears it on pause, on a frame change and on
  // unmounting, so no two timers run together. After a pause the frame starts again with its full
  // duration.
  useEffect(() => {
    if (!isPlaying) return;
    // The remainder keeps the index in range: with 12 frames, 11 is followed by 0.
    const timer = setTimeout(() => setPlace((place + 1) % frames.length), durationMs);
    return () => clearTimeout(timer);
  }, [isPlaying, place, durationMs]);

  const side = compact ? COMPACT_SIDE : SIDE;
  // The box is square, so frames are taken to be as high as wide. A frame 280 wide, for example,
  // gives 140 / 280 = 0.5 in compact form; one at x = 560 then moves the sheet 280 to the left,
  // and `overflow: 'hidden'` cuts off its neighbours.
  const scale = side / frameWidth;
  return (
    <View style={[styles.guide, compact && styles.compact]}>
      <Text style={styles.title}>{t('cloudNetConfigPrinterGuideTitle')}</Text>
      {compact ? null : (
        <Text style={styles.subtitle}>{t('cloudNetConfigPrinterGuideSubtitle')}</Text>
      )}
      <View style={[styles.picture, { width: side, height: side }]}>
        <Image
          source={sheet}
          style={{
            width: sheetWidth * scale,
            height: sheetHeight * scale,
            transform: [{ translateX: -x * scale }, { translateY: -y * scale }],
          }}
        />
      </View>
      {steps.map((name, index) => (
        <Text key={name} style={[styles.step, name === step && styles.selected]}>
          {`${index + 1}. ${t(TEXTS[name])}`}
        </Text>
      ))}
      <Text style={styles.hint}>{t('cloudNetConfigPrinterGuideHint')}</Text>
      <View style={styles.controls}>
        <Text style={styles.state}>{`${steps.indexOf(step) + 1}/${steps.length}`}</Text>
        <Touchable
          style={styles.control}
          accessibilityRole="button"
          onPress={() => setIsPlaying(!isPlaying)}
        >
          <Text style={styles.controlText}>{t(isPlaying ? 'pauseGuide' : 'playGuide')}</Text>
        </Touchable>
        <Touchable
          style={styles.control}
          accessibilityRole="button"
          onPress={() => {
            // While frame 0 is playing, both calls set what is already there, so its timer runs on
            // undisturbed.
            setPlace(0);
            setIsPlaying(true);
          }}
        >
          <Text style={styles.controlText}>{t('replayGuide')}</Text>
        </Touchable>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    guide: {
      gap: 10,
      padding: 16,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryFillColor,
    },
    compact: { gap: 6, padding: 12 },
    title: { ...text.value, fontWeight: '600' },
    subtitle: text.note,
    picture: { alignSelf: 'center', overflow: 'hidden' },
    step: text.body,
    selected: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    hint: text.note,
    controls: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    state: { ...text.note, flex: 1 },
    control: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
    controlText: { ...text.body, color: colors.qk_primaryColor },
  });
}
