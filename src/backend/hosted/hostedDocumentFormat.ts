import { Timestamp } from 'firebase/firestore';
import { HostedDocumentFormat } from '../shared/HostedDocumentFormat';

/** The document format of the game's client for hosted projects. */
export const hostedDocumentFormat = new HostedDocumentFormat(Timestamp);
