import type { MeasuredLayout } from '../../components/theme/DuoMeasuredLayout';

const WIDEST_COLUMN = 375;
const LEAST_CAMERA_WIDTH = 320;

/** The column in which the results stand beside the camera. */
export const getInlinePreviewWidth = (width: number) =>
  Math.min(WIDEST_COLUMN, Math.max(0, width / 2));

/** The column exists only where enough is left for the camera; elsewhere a sheet comes up. */
export function getDuoCameraLayout(layout?: Pick<MeasuredLayout, 'width' | 'height'>) {
  const { width = 0, height = 0 } = layout ?? {};
  if (!(Number.isFinite(width) && Number.isFinite(height) && width > 0 && height > 0)) return null;
  const inline = getInlinePreviewWidth(width);
  const hasRoom = width > height && width - inline >= LEAST_CAMERA_WIDTH;
  return { width, height, inlineWidth: hasRoom ? inline : 0 };
}
