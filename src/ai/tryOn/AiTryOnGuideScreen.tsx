/*
 * Shows the introduction to trying on: a film where there is one, four advantages and a button to
 * begin. The button notes on the device that the guide was seen and puts the selection screen in
 * its place. `Film` keeps its own state and measures itself from the layout's width, using the
 * same two width constants as the styles around it, so the three have to change together.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useVideoPlayer, VideoView } from 'expo-video';
import { useState } from 'react';
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppStorage } from '../../core/AppStorage';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GUIDE_VIDEO, STORAGE_KEY_GUIDE_SEEN } from './AiTryOnConstants';
import { NoPicturesNote } from './NoPicturesNote';

/**
 * Each name is part of two text keys: 'Try' is looked up as `aiTryOnGuideTry` and
 * `aiTryOnGuideTryNote`. A name can't be changed or added without its texts.
 */
const ADVANTAGES = ['Choose', 'Share', 'Try', 'Buy'] as const;
/**
 * Left and right padding together; the content's style takes half of it for each side, 16.
 */
const SIDES = 32;
/**
 * The content grows no wider than this and is centred beyond it.
 */
const WIDEST = 640;

/** Says what trying on is good for, until somebody has begun. */
export function AiTryOnGuideScreen({ navigation }: ScreenProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);

  // Saving is not waited for, and a failure is swallowed: the worst that follows is that the mark
  // is missing, which is no reason to keep the user here. `replace` takes the guide out of the
  // history, so going back from the selection does not lead to it again.
  function begin() {
    AppStorage.save({ key: STORAGE_KEY_GUIDE_SEEN, data: 1 }).catch(() => undefined);
    navigation.replace('AiTryOnSelectScreen');
  }

  // The gradient comes first and fills the page, so that it lies behind everything else; the body
  // is transparent to let it through. The film is left out only when there is neither a video nor
  // a poster. The button stands outside the scroll view and so stays in sight however long the
  // texts are.
  return (
    <Page>
      <LinearGradient
        colors={theme.isDark ? ['#3a2018', '#111214'] : ['#ffe3d6', '#f4f5f7']}
        style={StyleSheet.absoluteFill}
      />
      <NavigationHeaderWithRoute navigationTitleItem={t('aiTryOn')} />
      <DuoContentSafeAreaView style={styles.body}>
        <NoPicturesNote />
        <ScrollView contentContainerStyle={styles.content}>
          {GUIDE_VIDEO.videoUrl || GUIDE_VIDEO.posterUrl ? <Film /> : null}
          <Text style={styles.title}>{t('aiTryOnGuideTitle')}</Text>
          <Text style={styles.subtitle}>{t('aiTryOnGuideNote')}</Text>
          {ADVANTAGES.map((name) => (
            <View key={name} style={styles.row}>
              <View style={styles.check}>
                <Text style={styles.mark}>✓</Text>
              </View>
              <View style={styles.texts}>
                <Text style={styles.name}>{t(`aiTryOnGuide${name}`)}</Text>
                <Text style={styles.note}>{t(`aiTryOnGuide${name}Note`)}</Text>
              </View>
            </View>
          ))}
        </ScrollView>
        <DebouncedTouchable accessibilityRole="button" style={styles.action} onPress={begin}>
          <LinearGradient
            colors={['#d1441f', '#c5331d']}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 0 }}
            style={StyleSheet.absoluteFill}
          />
          <Text style={styles.actionText}>{t('aiTryOnBegin')}</Text>
        </DebouncedTouchable>
      </DuoContentSafeAreaView>
    </Page>
  );
}

/** The film on it, behind its poster until it is wanted. */
function Film() {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The height needs a number, so the width is worked out here and not left to the layout. At 390
  // it is 390 - 32 = 358, and the height 358 * 0.5625, about 201. At 1000 the cap applies: 640 -
  // 32 = 608, and the height is 342.
  const width = Math.min(useLayout().width, WIDEST) - SIDES;
  // Goes from false to true and never back, so the poster does not return after the film has
  // ended.
  const [isPlaying, setPlaying] = useState(false);
  // A hook can't be skipped, so it runs without a video as well and is then given null for a
  // source. In that case no play button is drawn, and `play` can't be reached.
  const player = useVideoPlayer(GUIDE_VIDEO.videoUrl || null);

  // The player exists from the first render, so it can be started by the same tap that puts the
  // video view in the poster's place.
  function play() {
    setPlaying(true);
    player.play();
  }

  return (
    <View style={[styles.film, { width, height: width * GUIDE_VIDEO.ratio }]}>
      {isPlaying ? (
        // A browser's player has a type of its own.
        <VideoView player={player as never} style={StyleSheet.absoluteFill} contentFit="contain" />
      ) : (
        <>
          <Image source={{ uri: GUIDE_VIDEO.posterUrl }} style={StyleSheet.absoluteFill} />
          <View style={styles.shade} />
          {GUIDE_VIDEO.videoUrl ? (
            <Touchable
              role="button"
              aria-label={t('aiTryOnPlay')}
              style={styles.play}
              onPress={play}
            >
              <View style={styles.triangle} />
            </Touchable>
          ) : null}
        </>
      )}
    </View>
  );
}

/**
 * Serves the screen and the film alike; each builds the styles from the theme it reads itself.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The play sign is a box without a size: its coloured left border, between two transparent ones,
  // shows as a triangle 17 wide and 20 high that points right. Its left margin shifts it, since a
  // triangle centred by its box looks too far left. The subtitle's negative margin takes 8 off the
  // gap of 16 and so draws it closer to the title.
  return StyleSheet.create({
    body: { flex: 1, backgroundColor: 'transparent' },
    content: {
      width: '100%',
      maxWidth: WIDEST,
      alignSelf: 'center',
      gap: 16,
      paddingHorizontal: SIDES / 2,
      paddingVertical: 24,
    },
    film: { overflow: 'hidden', borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
    shade: { ...StyleSheet.absoluteFill, backgroundColor: '#00000059' },
    play: {
      width: 56,
      height: 56,
      borderRadius: 28,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#ffffffe6',
    },
    triangle: {
      marginLeft: 5,
      borderTopWidth: 10,
      borderBottomWidth: 10,
      borderLeftWidth: 17,
      borderTopColor: 'transparent',
      borderBottomColor: 'transparent',
      borderLeftColor: '#cb361f',
    },
    title: text.figure,
    subtitle: { ...text.body, marginTop: -8, marginBottom: 8 },
    row: {
      flexDirection: 'row',
      gap: 14,
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    check: {
      width: 24,
      height: 24,
      borderRadius: 12,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: '#157d4d',
    },
    mark: { color: '#ffffff', fontWeight: '700' },
    texts: { flex: 1, gap: 4 },
    name: text.heading,
    note: text.note,
    action: {
      height: 52,
      marginHorizontal: 16,
      marginVertical: 12,
      overflow: 'hidden',
      borderRadius: 26,
      alignItems: 'center',
      justifyContent: 'center',
    },
    actionText: { ...text.heading, color: '#ffffff' },
  });
}
