import { Buffer } from 'buffer';

// Libraries that were written for servers expect it everywhere.
globalThis.Buffer ??= Buffer;
