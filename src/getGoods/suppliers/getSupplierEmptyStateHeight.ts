const SHARE = 0.7;

/** How high the emptiness of a list is; a pane that hasn't been measured says nothing. */
export const getSupplierEmptyStateHeight = (
  useMeasured: boolean,
  measuredHeight: number,
  fallbackHeight: number,
) => SHARE * (useMeasured && measuredHeight > 0 ? measuredHeight : fallbackHeight);
