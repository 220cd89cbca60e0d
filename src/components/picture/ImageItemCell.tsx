/*
 * Shows one picture that can be zoomed by pinch or double tap and dragged while enlarged. The
 * gestures write to one shared zoom value that drives the animated transform without a React
 * render. When a pinch or double tap ends, the zoom settles at an allowed place, and whether it is
 * enlarged goes to React state and to the parent. That state in turn switches dragging on or off.
 */
import { useState } from 'react';
import { StyleSheet, TouchableOpacity, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { t } from '../../core/texts/i18n';
import { stopsHere } from '../../platform/stopsHere';
import { Tick } from '../icons/Tick';
import { type PictureSource, ReportingImage } from './ReportingImage';
import { keepInBounds, largestScale, type Size, unzoomed, type Zoom, zoomAt } from './zoom';

interface Props extends Size {
  source: PictureSource;
  isSelected?: boolean;
  /** Left out where pictures aren't selected. */
  onToggle?: () => void;
  onZoomChange: (isZoomed: boolean) => void;
}

/** One page of the image browser: pinched, double-tapped and moved. */
export function ImageItemCell(props: Props) {
  const { width, height, source, isSelected, onToggle, onZoomChange } = props;
  const frame = { width, height };
  const zoom = useSharedValue(unzoomed);
  // The zoom when a gesture began. Pinch and pan events report their change since then, so adding
  // them to the current zoom would count earlier movement again.
  const start = useSharedValue(unzoomed);
  const [isZoomed, setIsZoomed] = useState(false);

  function report(next: boolean) {
    setIsZoomed(next);
    onZoomChange(next);
  }

  // Ends a pinch or a double tap. A scale of 0.8 goes back to the unzoomed state and reports
  // false; 2.5 is kept within bounds. The report sets React state, so it has to be scheduled from
  // the worklet onto the RN thread.
  function settle(next: Zoom) {
    'worklet';
    const target = next.scale <= 1 ? unzoomed : keepInBounds(next, frame);
    zoom.value = withTiming(target);
    scheduleOnRN(report, target.scale > 1);
  }

  const pinch = Gesture.Pinch()
    .onStart(() => {
      start.value = zoom.value;
    })
    .onUpdate((event) => {
      const point = { x: event.focalX, y: event.focalY };
      const { isWithinLimits, ...next } = zoomAt(start.value, event.scale, point, frame);
      // Beyond the limits the scale still follows the fingers, but the position stays, until
      // settle corrects both.
      zoom.value = isWithinLimits ? next : { ...zoom.value, scale: next.scale };
    })
    .onEnd(() => settle(zoom.value));

  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    .maxDeltaX(20)
    .maxDeltaY(20)
    .onEnd((event) => {
      const { scale } = zoom.value;
      // An enlarged picture goes back to its full view. Otherwise the factor is divided by the
      // current scale, so that the result reaches largestScale.
      settle(scale > 1 ? unzoomed : zoomAt(zoom.value, largestScale / scale, event, frame));
    });

  // Enabled only while zoomed, which leaves swipes on an unzoomed picture to the surroundings.
  const pan = Gesture.Pan()
    .enabled(isZoomed)
    .maxPointers(1)
    .averageTouches(true)
    .onStart(() => {
      start.value = zoom.value;
    })
    .onUpdate((event) => {
      const { x, y } = start.value;
      zoom.value = { ...zoom.value, x: x + event.translationX, y: y + event.translationY };
    })
    .onEnd(() => {
      // A drag may pass the edge and slides back on release. It doesn't change the scale, so
      // nothing is reported.
      zoom.value = withTiming(keepInBounds(zoom.value, frame));
    });

  // The shift stands before the scale, so x and y count in page points at any zoom.
  const moved = useAnimatedStyle(() => ({
    transform: [
      { translateX: zoom.value.x },
      { translateY: zoom.value.y },
      { scale: zoom.value.scale },
    ],
  }));

  return (
    <View style={[styles.page, frame, stopsHere]}>
      <GestureDetector
        gesture={Gesture.Simultaneous(pinch, pan, doubleTap)}
        touchAction={isZoomed ? 'none' : 'pan-x'}
      >
        <View style={StyleSheet.absoluteFill} collapsable={false}>
          <Animated.View style={[StyleSheet.absoluteFill, moved]}>
            <ReportingImage source={source} resizeMode="contain" style={styles.picture} />
          </Animated.View>
        </View>
      </GestureDetector>
      {onToggle ? (
        <TouchableOpacity
          style={styles.mark}
          accessibilityRole="checkbox"
          accessibilityLabel={t('select')}
          aria-checked={isSelected}
          onPress={onToggle}
        >
          <Tick isOn={isSelected} size={30} />
        </TouchableOpacity>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { overflow: 'hidden' },
  picture: { width: '100%', height: '100%' },
  mark: {
    position: 'absolute',
    right: 0,
    top: 60,
    width: 50,
    height: 50,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
