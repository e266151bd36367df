// The key with which the stand-ins of Google and Apple sign. It is made at first use and dies with the process.
import { generateKeyPair } from 'jose';
import { once } from '@/base/loading/once';

export const STAND_IN_CLIENT_ID = 'corvena.stand-in';

export const standInKeys = once(() => generateKeyPair('RS256'));
