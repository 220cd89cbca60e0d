import { operation, type Rows } from '../../net/operation';

/** A wholesaler to whom the shop is linked. */
export interface UpstreamLink {
  chainUniCode: string;
  chainOrgName: string;
}

/** An upstream as a supplier, with the one who stands for it in the shop's own books. */
export interface ChainSupplier {
  suppId: number;
  suppName: string;
  boundFlag?: number;
  localSuppName?: string;
}

export const UpstreamSvc = {
  links: operation<Rows<UpstreamLink>>('vx-rofa-chain-link-list'),
  unlink: operation('vx-rofa-chain-link-unbind'),
  suppliers: operation<Rows<ChainSupplier>>('vx-rofa-chain-supp-list'),
  verifyUnBind: operation('vx-rofa-chain-supp-verifyUnBind'),
  bind: operation('vx-rofa-chain-supp-bind'),
};
