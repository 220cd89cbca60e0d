import type { ReactNode } from 'react';
import { BARCODE_READS_BOTH, QRCODE_READS_BOTH, scanOptions } from './scanOptions';

type ResultCallback<Result> = (result: Result) => boolean | Promise<boolean>;

/**
 * What a scan looks for, and what happens with each code. Whoever makes something else of the code
 * than its text overrides `parse`.
 */
export class ScanAdaptor<Result = string> {
  resultCb?: ResultCallback<Result>;
  /** Accepts bar codes and QR codes alike. */
  enableBothCode = false;
  /** Neither a scanner nor the album nor the keyboard will do. */
  cameraOnly = false;
  /** The code holds a secret, such as the password of a network. */
  sensitiveContent = false;
  /** Spaces around the text belong to it. */
  preserveRawValue = false;
  /** Drawn over the lower part of the camera's picture. */
  renderFooterContent?: () => ReactNode;
  /** What came of the last code, for who types them. */
  describeLast?(): string;
  /** A bar above the camera's picture, 44 high. */
  renderExtToolBar?: () => ReactNode;

  constructor(public codeType: 'barcode' | 'qrcode' | 'all' = 'all') {}

  /**
   * The callback answers true to go on scanning, and false when the scan is over. What it rejects with
   * is shown to the user, and the scan goes on.
   */
  setResultCb(callback: ResultCallback<Result>) {
    this.resultCb = callback;
  }

  /** What lies before the camera beside the codes that are looked for. */
  ignores(_code: string) {
    return false;
  }

  parse(code: string): boolean | Promise<boolean> {
    return this.resultCb?.(code as Result) ?? false;
  }

  /** Runs before the camera opens; throwing cancels the scan. */
  async initSetup(): Promise<void> {
    if (this.codeType === 'all') return;
    const key = this.codeType === 'barcode' ? BARCODE_READS_BOTH : QRCODE_READS_BOTH;
    this.enableBothCode = await scanOptions.isOn(key);
  }
}

export class DefaultScanAdaptor extends ScanAdaptor {}

/** What the scanner needs to know, whatever becomes of the codes. */
export type ScanTask = Omit<ScanAdaptor, 'resultCb' | 'setResultCb'>;
