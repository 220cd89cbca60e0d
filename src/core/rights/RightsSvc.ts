import { operation, type Rows } from '../../net/operation';
import type { FunctionNode } from './Features';

const catalogue = operation<{ options?: FunctionNode[] }>('vx-func-codes');

/** What the server lets the user do and see. */
export const RightsSvc = {
  /** All that positions can allow, by its names. */
  catalogue: () => catalogue({ productBits: 128, productType: 8, termCap: 12, includeSubs: true }),
  features: operation<Rows<{ id: string }>>('vx-config-syncUserFuncs'),
  generals: operation<Rows<{ colAlias: string; mode: number | string }>>(
    'vx-config-syncGeneralFuncs',
  ),
  mayCreateStyles: operation<{ val?: boolean } | undefined>('vx-mdm-checkChainAllowCreateSpu'),
};
