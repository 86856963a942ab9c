import { Timestamp } from 'firebase/firestore';
import { HostedDocumentFormat } from '../shared/HostedDocumentFormat';

/** As the game's own client has the documents of the project. */
export const hostedDocumentFormat = new HostedDocumentFormat(Timestamp);
