import type { ReactNode } from 'react';

type ResultCallback<Result> = (result: Result) => boolean | Promise<boolean>;

/**
 * What a scan looks for, and what happens with each code. Whoever makes something else of the code
 * than its text overrides `parse`.
 */
export class ScanAdaptor<Result = string> {
  resultCb?: ResultCallback<Result>;
  /** Accepts bar codes and QR codes alike. */
  enableBothCode = false;
  cameraOnly = false;
  sensitiveContent = false;
  preserveRawValue = false;
  renderFooterContent?: () => ReactNode;
  renderExtToolBar?: () => ReactNode;

  constructor(public codeType: 'barcode' | 'qrcode' | 'all' = 'all') {}

  /** The callback answers true to go on scanning, and false when the scan is over. */
  setResultCb(callback: ResultCallback<Result>) {
    this.resultCb = callback;
  }

  parse(code: string): boolean | Promise<boolean> {
    return this.resultCb?.(code as Result) ?? false;
  }

  /** Runs before the camera opens; throwing cancels the scan. */
  async initSetup(): Promise<void> {}
}

export class DefaultScanAdaptor extends ScanAdaptor {}

/** What the scanner needs to know, whatever becomes of the codes. */
export type ScanTask = Omit<ScanAdaptor, 'resultCb' | 'setResultCb'>;
