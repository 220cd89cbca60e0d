import type { MeasuredLayout } from '../../components/theme/DuoMeasuredLayout';

/** The size of the pane that a login page stands in; the same object as long as nothing changes. */
export function updateDuoAuthFrame<Frame extends MeasuredLayout>(
  frame: Frame,
  layout: { width: unknown; height: unknown },
): Frame | MeasuredLayout {
  const width = Number(layout.width);
  const height = Number(layout.height);
  const isSize = [width, height].every((side) => Number.isFinite(side) && side > 0);
  if (!isSize || (width === frame.width && height === frame.height)) return frame;
  return { width, height, headerHost: 'page_pane' };
}
