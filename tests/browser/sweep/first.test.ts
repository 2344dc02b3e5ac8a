/*
 * Sweeps the routes whose index is divisible by four.
 */
import { sweep } from './sweep'

sweep(0)
