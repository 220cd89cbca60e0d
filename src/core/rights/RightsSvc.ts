import { operation, type Rows } from '../../net/operation';

/** What the server lets the user do and see. */
export const RightsSvc = {
  features: operation<Rows<{ id: string }>>('vx-config-syncUserFuncs'),
  generals: operation<Rows<{ colAlias: string; mode: number | string }>>(
    'vx-config-syncGeneralFuncs',
  ),
  mayCreateStyles: operation<{ val?: boolean } | undefined>('vx-mdm-checkChainAllowCreateSpu'),
};
