import type { ReactNode } from 'react';

type ResultCallback = (code: string) => boolean | Promise<boolean>;

/** What a scan looks for, and what happens with each code. */
export class ScanAdaptor {
  resultCb?: ResultCallback;
  /** Accepts bar codes and QR codes alike. */
  enableBothCode = false;
  cameraOnly = false;
  sensitiveContent = false;
  preserveRawValue = false;
  renderFooterContent?: () => ReactNode;
  renderExtToolBar?: () => ReactNode;

  constructor(public codeType: 'barcode' | 'qrcode' | 'all' = 'all') {}

  /** The callback answers true to go on scanning, and false when the scan is over. */
  setResultCb(callback: ResultCallback) {
    this.resultCb = callback;
  }

  parse(code: string): boolean | Promise<boolean> {
    return this.resultCb?.(code) ?? false;
  }

  /** Runs before the camera opens; throwing cancels the scan. */
  async initSetup(): Promise<void> {}
}

export class DefaultScanAdaptor extends ScanAdaptor {}
