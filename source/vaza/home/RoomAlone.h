#pragma once

#include <string>

#include "engine/Component.h"

class DecorSceneController;
class Image;
class PanelController;
class Text;

// Shows the room alone, without anything before it, and takes photos of it. Lies beside the home's controller, whose
// `observing` ends it.
class RoomAlone final : public Component {
 public:
  void Describe(Fields& f) override;

  void Show();
  void TakePhoto();
  // Of the camera.
  Routine<> Flash();

 private:
  DecorSceneController& Home() const;
  Routine<> Observe();
  Routine<> Photograph();
  void ShowPhoto(std::string file);

  Ref<PanelController> panel;
  Ref<SceneObject> frame;
  Ref<Text> owner;
  Ref<Image> flash;
};
