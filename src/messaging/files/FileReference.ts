/*
 * Holds a message's file as a reference whose uri is a JSON description, not an address. A
 * received description is parsed and its fields are checked one by one; its id then serves to ask
 * the service for the url and the smaller pictures, which arrive later. Serializing writes the
 * description again, without what the service has answered.
 */
import type { FileReference as FileDescriptor, Reference, Resolutions } from 'core-client';
import { action } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { isRecord, saved } from '../../app/state/model';
import { MessageReference } from '../messages/MessageReference';

interface FileFields {
  fileType?: string;
  id?: string;
  name?: string;
  size?: number | string;
  extension?: string;
  originalResolution?: string;
  resolutions?: Resolutions;
  url?: string;
}

export interface ImageDimensions {
  width: number;
  height: number;
}

/**
 * Shared by all references that have no smaller forms, so it must not be written into; setFileData
 * replaces the whole map instead.
 */
const NO_RESOLUTIONS: Resolutions = {};

/** The file of a message. */
export class FileReference extends MessageReference {
  @saved accessor fileType = '';
  @saved accessor id = '';
  @saved accessor name = '';
  @saved accessor size: number | string = '';
  @saved accessor extension = '';
  /** "WIDTHxHEIGHT" of a picture. */
  @saved accessor originalResolution = '';
  @saved accessor resolutions = NO_RESOLUTIONS;
  /** Known once the service has told where the file can be had. */
  @saved accessor url = '';
  /**
   * The request under way. It is cleared whether it succeeds or fails, so that a later call asks
   * again.
   */
  private download: Promise<void> | undefined = undefined;

  constructor(fields: FileFields = {}) {
    super({ type: 'file' });
    // Runs after the field initializers, so given values replace the defaults. A field passed as
    // undefined would replace its default, too.
    Object.assign(this, fields);
  }

  /**
   * The file that a received reference describes, whose address is asked for at once. The description comes from
   * whoever has sent the message: one that can't be read gives an empty reference.
   */
  static deserialize(record: Partial<Reference>, conversationId?: string, csgId?: string): FileReference {
    const file = readDescriptor(record.uri);
    if (!file) {
      return new FileReference();
    }
    const reference = new FileReference({
      id: textOf(file.id),
      name: textOf(file.name),
      size: typeof file.size === 'number' ? file.size : textOf(file.size),
      extension: textOf(file.ext),
      fileType: textOf(file.type),
      originalResolution: textOf(file.originalResolution),
      resolutions: resolutionsOf(file.resolutions),
    });
    if (reference.id) {
      // Nobody waits for this request, so a failure must end here or it would be an unhandled
      // rejection. The url then stays empty.
      reference.downloadFileData(conversationId, csgId).catch(() => {});
    }
    return reference;
  }

  static getImageDimensions(resolution?: string): ImageDimensions | undefined {
    if (!resolution) {
      return undefined;
    }
    // "40X20" gives 40 and 20. "40" leaves the height at 0 and "ax20" makes the width NaN; both
    // fail the check below.
    const [width = 0, height = 0] = resolution
      .toLowerCase()
      .split('x')
      .map((size) => Number.parseInt(size, 10));
    // No view can be drawn in a size that is no number.
    return width > 0 && height > 0 ? { width, height } : undefined;
  }

  get isImage(): boolean {
    return this.fileType === 'IMAGE';
  }

  get imageDimensions(): ImageDimensions | undefined {
    return FileReference.getImageDimensions(this.originalResolution);
  }

  /** The picture's first smaller form. */
  get previewData(): (ImageDimensions & { url: string }) | undefined {
    // With no smaller form, find gives nothing and the empty list leaves both names undefined.
    const [resolution, url] =
      Object.entries(this.resolutions).find(([resolution]) => resolution !== 'original') ?? [];
    const dimensions = FileReference.getImageDimensions(resolution);
    return url && dimensions ? { url, ...dimensions } : undefined;
  }

  override serializeToXMPP(): Reference {
    const { id, name, size, extension: ext, fileType: type, originalResolution } = this;
    // The keys are those that deserialize reads, such as ext for the extension.
    const uri = JSON.stringify({ id, name, size, ext, type, originalResolution });
    return { ...super.serializeToXMPP(), uri };
  }

  /** Without an answer the file goes on showing as loading, and its place on screen asks again. */
  downloadFileData(conversationId?: string, csgId?: string): Promise<void> {
    // A call during a running request gets the same promise, and its own ids are not used.
    this.download ??= this.askForFileData(conversationId, csgId).finally(() => {
      this.download = undefined;
    });
    return this.download;
  }

  private async askForFileData(conversationId?: string, csgId?: string): Promise<void> {
    const { id, name } = this;
    const { Conversations } = await getCoreClient();
    this.setFileData(await Conversations.getFile({ id, name, conversationId: conversationId!, csgId }));
  }

  /**
   * One action for both fields, so that observers don't react to the url before its resolutions
   * are set.
   */
  @action
  private setFileData(file: { url: string; resolutions: Resolutions }): void {
    this.url = file.url;
    this.resolutions = file.resolutions ?? NO_RESOLUTIONS;
  }
}

function readDescriptor(uri: string | undefined): Partial<Record<keyof FileDescriptor, unknown>> | undefined {
  if (!uri) {
    return undefined;
  }
  try {
    const descriptor: unknown = JSON.parse(uri);
    // "null" and a bare string are valid JSON, too, but hold no fields to read.
    return isRecord(descriptor) ? descriptor : undefined;
  } catch {
    return undefined;
  }
}

function resolutionsOf(value: unknown): Resolutions {
  const addresses = isRecord(value) ? Object.entries(value) : [];
  // Entries whose address is no text are dropped: {"2x1":{}} becomes an empty map.
  return Object.fromEntries(
    addresses.filter((entry): entry is [string, string] => typeof entry[1] === 'string'),
  );
}

function textOf(value: unknown): string {
  // An id of 7 becomes "7", while an object becomes empty and so starts no download.
  return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
}
