/*
 * Holds the config and the host's services that pages of the package read through a React context,
 * together with defaults for both.
 */
import { type ComponentType, createContext } from 'react';
import { Image, type ImageProps } from 'react-native';
import { DefaultConfig } from './DefaultConfig';

/** What the host does for the package. */
export interface HostServices {
  ImageClz: ComponentType<Pick<ImageProps, 'source' | 'style' | 'resizeMode'>>;
  Alert: { alert(options: { title: string; message: string }): unknown };
  Toast: { loading(): unknown; dismiss(): unknown };
}

export const defaultOther: HostServices = {
  ImageClz: Image,
  Alert: { alert: () => undefined },
  Toast: { loading: () => undefined, dismiss: () => undefined },
};

interface TouchStickerValue {
  config: DefaultConfig;
  other: HostServices;
}

/**
 * A page outside any provider gets these defaults: plain images, and alerts and toasts that do
 * nothing.
 */
export const TouchStickerContext = createContext<TouchStickerValue | undefined>({
  config: new DefaultConfig(),
  other: defaultOther,
});
