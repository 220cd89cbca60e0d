/*
 * Shows the device's camera in a video element and reports the codes in its picture. One effect
 * opens the stream and puts it into state; the other two wait for that state, one to set the
 * torch, one to read picture after picture with a pause between them. Each code's box goes through
 * boxInView with the sizes of both the film and the element, as the two can differ.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { boxInView } from './boxInView';
import type { CodeCameraProps } from './CodeCameraProps';
import { openCodeReader } from './openCodeReader.web';
import { timers } from './timers';

const PAUSE_MS = 150;
const CAMERA = { facingMode: { ideal: 'environment' }, width: { ideal: 1280 } };
const fill = { width: '100%', height: '100%', objectFit: 'cover' } as const;

type TorchSetting = MediaTrackConstraintSet & { torch?: boolean };

function close(stream: MediaStream) {
  for (const track of stream.getTracks()) track.stop();
}

/** The camera, reading codes. */
export function CodeCamera(props: CodeCameraProps) {
  const { style, types, isTorchOn = false, onReady, onCodes, onMissing } = props;
  const video = useRef<HTMLVideoElement>(null);
  const [stream, setStream] = useState<MediaStream>();
  // Renewed on each render, so the long-lived effects call the newest callbacks without being
  // started again.
  const latest = useRef({ onReady, onCodes, onMissing });
  latest.current = { onReady, onCodes, onMissing };

  useEffect(() => {
    let isOpen = true;
    const opening = navigator.mediaDevices.getUserMedia({ video: CAMERA });
    opening.then(
      (opened) => {
        if (!isOpen) return;
        if (video.current) video.current.srcObject = opened;
        setStream(opened);
        const abilities = opened.getVideoTracks()[0]?.getCapabilities?.();
        latest.current.onReady?.(Boolean(abilities && 'torch' in abilities));
      },
      () => isOpen && latest.current.onMissing(),
    );
    return () => {
      isOpen = false;
      // Closing hangs on the promise, so a stream that is granted only after unmounting is stopped
      // too and the camera doesn't stay on.
      opening.then(close, () => undefined);
    };
  }, []);

  useEffect(() => {
    const advanced: TorchSetting[] = [{ torch: isTorchOn }];
    stream
      ?.getVideoTracks()[0]
      ?.applyConstraints({ advanced })
      .catch(() => undefined);
  }, [stream, isTorchOn]);

  // React compares types by identity: an array built anew on each render would end this loop and
  // open another reader.
  useEffect(() => {
    const film = video.current;
    if (!stream || !film) return;
    let isReading = true;
    async function read(element: HTMLVideoElement) {
      const reader = await openCodeReader(types);
      while (isReading) {
        // A picture that can't be read is followed by the next one.
        const found =
          element.readyState >= element.HAVE_CURRENT_DATA
            ? await reader.detect(element).catch(() => [])
            : [];
        const size = { width: element.videoWidth, height: element.videoHeight };
        const view = { width: element.clientWidth, height: element.clientHeight };
        const codes = found.map(({ rawValue, boundingBox }) => ({
          value: rawValue,
          box: boxInView(boundingBox, size, view),
        }));
        // Sent even when empty, which tells the parent that no code is in view; after cleanup a
        // late result is dropped.
        if (isReading) latest.current.onCodes(codes);
        await timers.sleep(PAUSE_MS);
      }
    }
    // Without the reader, which may not have come through the network, the camera is of no use.
    read(film).catch(() => isReading && latest.current.onMissing());
    return () => {
      isReading = false;
    };
  }, [stream, types]);

  return (
    <View style={style}>
      <video ref={video} autoPlay playsInline muted style={fill} />
    </View>
  );
}
