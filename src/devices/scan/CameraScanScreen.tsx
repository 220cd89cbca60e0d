/*
 * Shows the camera's picture behind a shaded surround with a clear frame, and passes the codes it
 * reads to the scan run. The measured size of the view gives the frame, and that one rectangle
 * serves both the drawing and the filter for codes. The camera is mounted only while the app is in
 * the foreground, the page is focused, the frame option has been read and the width is known; it
 * is unmounted as soon as one of these fails.
 */
import { useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScanTask } from '../../components/scan/ScanAdaptor';
import { SCAN_INTEREST_RECT_ENABLE, scanOptions } from '../../components/scan/scanOptions';
import { useIsForeground } from '../../components/scan/useIsForeground';
import { CodeCamera } from '../../platform/CodeCamera';
import type { Box } from '../../platform/CodeCameraProps';
import { codeTypes } from './codeTypes';
import type { ScanRun } from './ScanRun';

interface Props {
  run: ScanRun;
  adaptor: ScanTask;
  /** Rises when the user has changed how codes are read. */
  optionsVersion: number;
  isTorchOn: boolean;
  onReady: (hasTorch: boolean) => void;
  onMissing: () => void;
}

/** Where the frame lies in the camera's picture. */
function frameIn({ width, height }: { width: number; height: number }): Box {
  // The fixed limits keep the frame small on large screens: a view of 400 by 800 gives 320 by 280,
  // one of 1000 by 800 gives 420 by 280.
  const own = { width: Math.min(width * 0.8, 420), height: Math.min(height * 0.35, 280) };
  // Centred across but above the middle: with 800 high and a frame of 280, 208 lie above it and
  // 312 below.
  const place = { x: (width - own.width) / 2, y: (height - own.height) * 0.4 };
  return { ...own, ...place };
}

/** The picture of the camera, with a frame to hold the code into. */
export function CameraScanScreen(props: Props) {
  const { run, adaptor, optionsVersion, isTorchOn, onReady, onMissing } = props;
  const isForeground = useIsForeground();
  const isFocused = useIsFocused();
  const [view, setView] = useState({ width: 0, height: 0 });
  // Undefined until the option is read, which holds the camera back so that no code is judged by
  // the wrong rule.
  const [onlyInside, setOnlyInside] = useState<boolean>();
  const frame = frameIn(view);
  const { codeType, enableBothCode } = adaptor;
  // Depends on the two fields, so switching the torch doesn't hand the camera a new list.
  const types = useMemo(() => codeTypes({ codeType, enableBothCode }), [codeType, enableBothCode]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the options have changed with their version
  useEffect(() => {
    scanOptions.isOn(SCAN_INTEREST_RECT_ENABLE).then(setOnlyInside);
  }, [optionsVersion]);

  const edge = { left: frame.x, top: frame.y, width: frame.width, height: frame.height };
  // As the frame is centred, the gap on its left is also the width of the right strip.
  const beside = { top: frame.y, height: frame.height, width: frame.x };
  // Darker when codes outside the frame don't count; otherwise the run gets no frame and the
  // lighter shade is only a guide.
  const shade = [styles.shade, onlyInside && styles.dark];
  return (
    <View
      style={StyleSheet.absoluteFill}
      onLayout={({ nativeEvent }) => setView(nativeEvent.layout)}
    >
      {isForeground && isFocused && onlyInside !== undefined && view.width ? (
        <CodeCamera
          style={StyleSheet.absoluteFill}
          types={types}
          isTorchOn={isTorchOn}
          onReady={onReady}
          onCodes={(codes) => run.see(codes, onlyInside ? frame : undefined)}
          onMissing={onMissing}
        />
      ) : null}
      <View style={[shade, { top: 0, left: 0, right: 0, height: frame.y }]} />
      <View style={[shade, { ...beside, left: 0 }]} />
      <View style={[shade, { ...beside, right: 0 }]} />
      <View style={[shade, { top: frame.y + frame.height, left: 0, right: 0, bottom: 0 }]} />
      <View style={[styles.frame, edge]} pointerEvents="none" />
    </View>
  );
}

const styles = StyleSheet.create({
  shade: { position: 'absolute', backgroundColor: '#00000059' },
  dark: { backgroundColor: '#000000A6' },
  frame: { position: 'absolute', borderWidth: 2, borderColor: '#FFF' },
});
