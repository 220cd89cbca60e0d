import type { PictureVariants } from '../../components/picture/getUrlFromAllByHeight';

/** One shop whole: as an organisation, where it is, and what the business keeps beside that. */
export interface ShopRecord {
  org?: {
    id: number;
    ver?: number;
    unitId: number;
    name: string;
    telephone?: string;
    remark?: string;
    /** JSON with further ways to reach it. */
    contacts?: string;
    /** Its photos, joined by ",". */
    fileId?: string;
    /** Not every server keeps it. */
    timeZone?: string;
    vxCaption?: { fileId?: string; addrId?: string; timeZone?: string };
    vxDocCaptions?: { fileId?: PictureVariants };
  };
  address?: { detailAddr?: string; houseNo?: string; longitude?: number; latitude?: number };
  128?: {
    qrContent1?: string;
    jwCode?: string;
    chainAuthFlag?: number;
    shopArea?: number;
    annualRent?: number;
    logoFileId?: string;
    logoPrintFileId?: string;
    vxCaption?: { logoFileId?: string; logoPrintFileId?: string };
  };
}

/** A shop in a list. */
export interface ShopRow {
  id: number;
  unitId: number;
  name: string;
  namePy?: string;
  nameShort?: string;
  mobile?: string;
  fileId?: string;
  logoFileId?: string;
  spuGroups?: string;
  vxCaption?: { logoFileId?: string; addr?: string; addrId?: string };
  joinedChain?: number | boolean;
  joinedLink?: number | boolean;
}

export interface ShopCodeRow {
  id: number;
  qrContent: string;
  docId?: string;
  rem?: string;
}
