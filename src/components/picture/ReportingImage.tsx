/*
 * Tries the addresses of a picture in order, moving on at each failure, and ends with the default
 * picture when all have failed. The number of failures is state, and the component picks the
 * address from it while rendering. Once no address is left, it waits for the connection to return
 * and starts over from the first.
 */
import { useEffect, useState } from 'react';
import type { ImageProps, ImageSourcePropType } from 'react-native';
import { AppLogger } from '../../core/usage/AppLogger';
import { LogTypeEnum } from '../../core/usage/LogTypeEnum';
import { crashReport } from '../../platform/crashReport';
import { netStatus } from '../../platform/netStatus';
import { Picture } from '../../platform/Picture';
import { getUrlFromAllByHeight } from './getUrlFromAllByHeight';

type ErrorHandler = (address: string, error: { message: string }) => void;

// Where a shop has no connection every picture fails: one in twenty is enough to learn of it.
const reportedShare = 0.05;

/**
 * Every failure reaches the log and imageError; the crash report gets a random share of them.
 */
const reportError: ErrorHandler = (address, error) => {
  const message = `Image.onError:uri:${address} ${error.message}`;
  AppLogger.log(LogTypeEnum.CrashLog, message);
  if (Math.random() < reportedShare) {
    crashReport.captureException(error, { tags: { type: 'image-load-error' } });
  }
  getUrlFromAllByHeight.imageError(message);
};

/** A built-in picture, an address, or several addresses of the same picture. */
export type PictureSource = ImageSourcePropType | string | string[] | null;

export interface ReportingImageProps extends Omit<ImageProps, 'source'> {
  source?: PictureSource;
  /** Shown until the picture arrives, and when it doesn't. */
  defaultSource?: ImageProps['defaultSource'];
}

export function ReportingImage(props: ReportingImageProps) {
  const { source, defaultSource, onError, ...others } = props;
  const addresses = addressesOf(source);
  const key = addresses.join(' ');
  const [failed, setFailed] = useState({ key: '', count: 0 });
  // The count holds only for the addresses it was made with. After 'a' of 'a b' failed, 'b' is
  // next; a new source 'c' has another key and starts at 0 at once.
  const tried = failed.key === key ? failed.count : 0;
  // Without the first condition an empty list would count as missing, since 0 equals 0.
  const isMissing = tried > 0 && tried === addresses.length;
  // What onReturn gives back serves React as the cleanup of this effect.
  useEffect(
    () => (isMissing ? netStatus.onReturn(() => setFailed({ key: '', count: 0 })) : undefined),
    [isMissing],
  );
  const isBuiltIn = typeof source === 'number';
  // Past the last address this is undefined, which leads to the default picture.
  const address = addresses[tried];
  const shown = isBuiltIn ? source : address ? { uri: address } : defaultSource;

  // Browsers draw a frame where there is nothing to show.
  if (!shown && !addresses.length) return null;

  return (
    <Picture
      {...others}
      defaultSource={defaultSource}
      source={shown}
      onError={(event) => {
        onError?.(event);
        // A failing built-in or default picture isn't counted, so the count can't pass the number
        // of addresses.
        if (!address) return;
        reportError(address, new Error(messageOf(event.nativeEvent?.error)));
        setFailed({ key, count: tried + 1 });
      }}
    />
  );
}

function addressesOf(source: PictureSource | undefined): string[] {
  // Built-in pictures are numbers and have no address.
  if (!source || typeof source === 'number') return [];
  const entries = Array.isArray(source) ? source : [source];
  return entries
    .flatMap((entry) => (typeof entry === 'string' ? entry : (entry.uri ?? [])))
    .filter(Boolean);
}

function messageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  return (error as Error | undefined)?.message ?? '';
}
