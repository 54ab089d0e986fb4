#pragma once

class Image;
class SceneObject;

// Small effects on objects and pictures.
namespace Utilities {

// Shrinks a picture to fit, and never makes it greater.
void FitImageIntoRect(Image& image, float maxWidth, float maxHeight);
// Draws attention to a button for as long as it is there.
void TweenPunchScaleButton(SceneObject* button);
void SetAlpha(Image& image, float alpha);

// Without colours, as things are that can't be used.
void AddGrayscaleEffect(SceneObject* object);
void RemoveGrayscaleEffect(SceneObject* object);
void AddGrayScaleToAllChild(SceneObject* object);
void RemoveGrayScaleToAllChild(SceneObject* object);

}  // namespace Utilities
